using System.Reflection;
using System.Text.RegularExpressions;
using static Engine.MotionFiles;

namespace Engine;

/// <summary>Code that runs when an animator enters and leaves a state. Each animator has its own instance.</summary>
public abstract class StateBehaviour
{
    protected internal virtual void OnEnter(Animator animator) { }
    protected internal virtual void OnExit(Animator animator) { }
}

/// <summary>The states of an animator and the ways between them, from a file in content/animators.</summary>
sealed partial class AnimatorDefinition
{
    public sealed class State(string name, (float At, Clip Clip)[] clips, int blendBy = 0)
    {
        public readonly string Name = name;
        public readonly int Id = Animator.Hash(name), FullId = Animator.Hash("Base Layer." + name), BlendBy = blendBy;
        /// <summary>One clip, or several with the values of the parameter at which each shows alone.</summary>
        public readonly (float At, Clip Clip)[] Clips = clips;
        public readonly List<Transition> Ways = [];
        public readonly List<Func<StateBehaviour>> Behaviours = [];
    }

    public sealed record Transition(State To, float After, float Fade, Condition[] Conditions);

    public readonly record struct Condition(int Parameter, char Test, float Value)
    {
        public bool Holds(float value) => Test switch { '<' => value < Value, '>' => value > Value, '=' => value == Value, _ => value != Value };
    }

    readonly Dictionary<int, State> _states = [];
    readonly List<string> _files = [];
    State? _reading;

    public State? First { get; private set; }
    /// <summary>Ways that lead from every state.</summary>
    public readonly List<Transition> FromAny = [];

    public AnimatorDefinition(IEnumerable<Clip> clips) => AddPlain(clips);

    public State? this[int id] => _states.GetValueOrDefault(id);

    void AddPlain(IEnumerable<Clip> clips)
    {
        foreach (var clip in clips) if (this[Animator.Hash(clip.Name)] is null) Add(new(clip.Name, [(0, clip)]));
    }

    State Add(State state) => _states[state.Id] = _states[state.FullId] = state;

    /// <summary>First pass over the lines: the states.</summary>
    public void Read(string[] words)
    {
        switch (words)
        {
            case ["clips", var file]:
                if (!ClipsOf(file).Any()) throw new FormatException($"no file '{file}' in content/clips");
                _files.Add(file);
                AddPlain(ClipsOf(file));
                break;
            case ["state", var name, "blend", var parameter, _, ..]:
                var clips = words[4..].Select(word => Halves(word, ':')).Select(key => (Plain.Number(key.Item1), ClipNamed(key.Item2)));
                Declare(new(name, [.. clips.OrderBy(key => key.Item1)], Animator.Hash(parameter)));
                break;
            case ["state", var name, "empty"]: Declare(new(name, [])); break;
            case ["state", var name, var clip]: Declare(new(name, [(0, ClipNamed(clip))])); break;
            case ["state", var name]: Declare(new(name, [(0, ClipNamed(name))])); break;
            case ["any"] or ["to", _, ..] or ["behaviour", _, ..]: break;
            default: throw new FormatException("a line is one of: clips FILE, state NAME [CLIP], any, to STATE, behaviour CLASS");
        }
    }

    void Declare(State state)
    {
        Add(state);
        First ??= state;
    }

    Clip ClipNamed(string name) => _files.Select(file => Clip($"{file}/{name}")).FirstOrDefault(clip => clip != null)
        ?? Clip(name) ?? throw new FormatException($"no clip '{name}'");

    /// <summary>Second pass: what hangs on the states, which may name later ones.</summary>
    public void Link(string[] words)
    {
        switch (words)
        {
            case ["state", var name, ..]: _reading = this[Animator.Hash(name)] ?? new(name, []); break;
            case ["any"]: _reading = null; break;
            case ["to", var name, .. var rest]: (_reading?.Ways ?? FromAny).Add(Way(name, rest)); break;
            case ["behaviour", var name, .. var fields]:
                (_reading ?? throw new FormatException("a behaviour stands below a state")).Behaviours.Add(Behaviour(name, fields));
                break;
        }
    }

    Transition Way(string to, string[] words)
    {
        var way = new Transition(this[Animator.Hash(to)] ?? throw new FormatException($"no state '{to}'"), 0, 0, []);
        foreach (var word in words)
        {
            way = word.Split('=') switch
            {
                ["after", var time] => way with { After = Plain.Number(time) },
                ["fade", var seconds] => way with { Fade = Plain.Number(seconds) },
                _ => way with { Conditions = [.. way.Conditions, ConditionOf(word)] },
            };
        }
        return way is { After: 0, Conditions: [] } ? way with { After = 1 } : way;
    }

    static Condition ConditionOf(string word)
    {
        if (Comparison().Match(word) is { Success: true, Groups: var parts })
            return new(Animator.Hash(parts[1].Value), parts[2].Value[0], Plain.Number(parts[3].Value));
        return new(Animator.Hash(word.TrimStart('!')), word[0] == '!' ? '=' : '!', 0);
    }

    [GeneratedRegex(@"^(\w+)(<|>|=|!=)(.+)$")]
    private static partial Regex Comparison();

    static Func<StateBehaviour> Behaviour(string name, string[] settings)
    {
        var type = AppDomain.CurrentDomain.GetAssemblies().Select(assembly => assembly.GetType(name))
            .FirstOrDefault(found => found?.IsSubclassOf(typeof(StateBehaviour)) == true)
            ?? throw new FormatException($"no state behaviour '{name}'");
        var values = settings.Select(word => Halves(word, '=')).Select(pair =>
        {
            var field = type.GetField(pair.Item1, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                ?? throw new FormatException($"{name} has no field '{pair.Item1}'");
            return (Field: field, Value: Plain.Read(pair.Item2, field.FieldType));
        }).ToArray();
        return () =>
        {
            var made = (StateBehaviour)Activator.CreateInstance(type)!;
            foreach (var (field, value) in values) field.SetValue(made, value);
            return made;
        };
    }
}
