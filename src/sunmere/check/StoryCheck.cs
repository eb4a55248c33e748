using System.Collections;
using System.Reflection;
using System.Text.RegularExpressions;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>A script waits without limit for what it names, so all of that must exist.</summary>
static class StoryCheck
{
    const BindingFlags Any = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance;

    [Check("story")]
    static IEnumerable<object> Run() => [.. LostPaths(), .. MissingScripts(), .. IdleScripts(), .. MissingPortraits(), .. ErrandsAtOnce(), .. ErrandsForNothing()];

    static IEnumerable<string> LostPaths() =>
        from type in typeof(Chapter).Assembly.GetTypes()
        where type.IsDefined(typeof(WidgetPathsAttribute))
        from constant in type.GetFields(Any)
        let path = (string)constant.GetRawConstantValue()!
        where !Leads(path)
        select $"{type.Name}.{constant.Name}: no layout has the widget '{path}'";

    static bool Leads(string path)
    {
        string[] names = [.. path.Split('/').Where(name => name[0] != WidgetPath.Row)];
        Layouts.Open();
        return Layouts.Screens.Any(screen => screen.Name == names[0] && Holds(screen, names[1..]));
    }

    // A row's template may stand beside its list, so a name is looked for below every match of the one before.
    static bool Holds(SceneObject parent, string[] names) =>
        names.Length == 0 || parent.Children.Any(child => Holds(child, child.Name == names[0] ? names[1..] : names));

    static IEnumerable<string> MissingScripts() =>
        from row in GameDatabase.Instance.chapter
        from script in row.behaviour switch
        {
            CHAPTER_BEHAVIOUR.CUTSCENE => [$"Scene{row.target}"],
            CHAPTER_BEHAVIOUR.TUTORIAL =>
                Chapter.tutorial_stage.GetValueOrDefault(row.target) ?? [$"of stage {row.target}"],
            _ => new List<string>(),
        }
        where typeof(Chapter).GetMethod(script, Any)?.ReturnType != typeof(IEnumerator)
        select $"chapter {row.id}: there is no script {script}";

    /// <summary>A lesson begins by its line in TriggerEventSetting, a stage by its name in tutorial_stage. What ends in a number begins by that.</summary>
    static IEnumerable<string> IdleScripts()
    {
        var code = string.Join('\n', Sources.Code.Select(File.ReadAllText).Where(text => text.Contains("Chapter")));
        return from script in typeof(Chapter).GetMethods(Any | BindingFlags.DeclaredOnly)
               where script.ReturnType == typeof(IEnumerator) && script.GetParameters().Length == 0 && !char.IsDigit(script.Name[^1])
               where Regex.Count(code, $@"\b{script.Name}\b") < 2
               select $"Chapter.{script.Name}: nothing begins this script";
    }

    static IEnumerable<string> MissingPortraits() =>
        from row in GameDatabase.Instance.dialogues
        where row.behavior is DialogueData.BEHAVIOR.NPC_2D_IMAGE_LEFT or DialogueData.BEHAVIOR.NPC_2D_IMAGE_RIGHT
        let file = "npc/portrait/portrait_" + SceneTownDialogue.GetNpcPortraitResource(row.target, row.value)
        where Resources.File(file, ".xml") == null
        select $"dialogue {row.id}, step {row.index}: there is no {file}";

    static IEnumerable<string> ErrandsForNothing() =>
        from row in GameDatabase.Instance.chapter
        where row.behaviour == CHAPTER_BEHAVIOUR.NPC_ORDER && !GameDatabase.Instance.chapter_npc_order.Exists(order => order.id == row.value)
        select $"chapter {row.id}: chapter_npc_order has no row {row.value}, and nobody could do the errand";

    /// <summary>An islander's errand has run out when his next one comes.</summary>
    static IEnumerable<string> ErrandsAtOnce() =>
        from row in GameDatabase.Instance.chapter
        where row.behaviour == CHAPTER_BEHAVIOUR.NPC_ORDER
        from next in GameDatabase.Instance.chapter
        where next.id > row.id && next.behaviour == row.behaviour && next.target == row.target && next.rank < row.max_rank
        select $"chapter {next.id}: it comes at level {next.rank}, and {row.id} of the same islander lasts until level {row.max_rank}";
}
