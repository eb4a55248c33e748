using System.Collections;
using Engine;
using USER;

namespace TOWN;

/// <summary>
/// A guest of the heliport wishes for a drink, food or a gift, and the player answers with goods from the barn. Whoever
/// opens it sets the quiz and its time, and judges <see cref="selected_recipe"/>.
/// </summary>
public partial class UIPopupVIPGuestQuest : UIPopupOfSelection
{
    const float SpeechSeconds = 2;

    public AnimationArea anim_area = new();
    public QuizViewArea view_area = new();
    public REGISTER register = new();
    public Label timerLabel = null!;

    [Runtime] public BuildingWorkHeliport? root;
    /// <summary>The end of the quiz, in ticks of the server's clock.</summary>
    [Runtime] public long quiz_time;
    [Runtime] public bool confirmed;
    [Runtime] public RecipeData? selected_recipe;

    /// <summary>The guest: its wish or its mood, how many answers there were, and the time that is left.</summary>
    [Record]
    public class AnimationArea
    {
        const float Answers = 10;

        public string needwater = "", needfood = "", gift = "", happy = "", common = "", angry = "";
        public SceneObject main = null!;
        public Sprite progressbar = null!, count_progressbar = null!;
        public Label count_txt = null!;
        /// <summary>The picture in the speech bubble, which is its parent.</summary>
        public Sprite script = null!;
        public string[] intro_script = [], good_script = [], bad_script = [];
        [Runtime] public int id;
        [Runtime] public VIPQuizData vipquiz = null!;

        public void Init(VIPQuizData quiz, int count)
        {
            vipquiz = quiz;
            id = quiz.type - 1;
            if (((string[])[needwater, needfood, gift]).Get(id) is { } wish) Say(wish);
            progressbar.Amount = count / Answers;
        }

        public void GoodAnswer() => Say(happy);
        public void CommonAnswer() => Say(common);
        public void BadAnswer() => Say(angry);

        public void ProgressTick(long remaining)
        {
            long whole = vipquiz.limit_time * TimeSpan.TicksPerSecond;
            count_progressbar.Amount = (whole - remaining) / (float)whole;
            count_txt.Text = $"{remaining / TimeSpan.TicksPerSecond}";
        }

        void Say(string picture) => UIAtlasManager.Instance.Set(script, picture);
    }

    [Record]
    public class QuizViewArea
    {
        public SceneObject main = null!, view = null!;

        public void Show(string icon) => view.GetWidgetHelper().SetAtlasImage("img_icon", icon);
    }

    public void Open(BuildingWorkHeliport? heliport = null)
    {
        view_area.Show("icon_sell_01");
        root = heliport;
        confirmed = false;
        selected_recipe = null;
        Widgets.SetActive("wdg_quiz", heliport != null);      // without a quiz nothing is counted
        if (UIPopupRoot.Instance.IsOpen("town_quicktime")) UIPopupQuickTime.Popup().SetUnselectBuilding(false).Close();
        OnCloseRegister();
        Begin();
        ShowScriptAgain();
    }

    protected override void Update()
    {
        base.Update();
        long remaining = quiz_time - SyncTimeControl.Instance.date_time_now;
        if (root != null && remaining >= 0) anim_area.ProgressTick(remaining);
    }

    public void ShowScriptAgain()
    {
        StopRoutine(nameof(ShowScript));
        StartRoutine(nameof(ShowScript));
    }

    public void RegisterRecipe()
    {
        var goods = User.me.barn.data.Select(held => new Item(held.id, held.count))
            .Where(held => IDHelper.GetType(held.id) == (int)KZMType.Recipe).ToList();
        if (goods.Count > 0)
        {
            register.main.Active = true;
            register.BoardTweening();
            register.Begin(goods);
        }
        else if (register.main.Active) OnCloseRegister();
        else UIToast.Message(Localization.Get("713 No goods in the barn."));
    }

    public void OnStorageItemClick(SceneObject cell) => register.Choose(StringUtility.GetID(cell.Name));
    public void OnCount(int delta) => register.SetCount(delta);
    public void OnPrice(int direction) => register.SetPrice(direction);
    public void OnPriceStep(int step) => register.SetPriceSlice(step);
    public void OnCloseRegister() => register.main.Active = false;

    public void OnSelectRecipe()
    {
        if (register.item_id < 1)
        {
            UIToast.Message(Localization.Get("891 Choose goods first."));
            return;
        }
        selected_recipe = GameDatabaseSearch.Recipe(register.item_id)!;
        view_area.Show(selected_recipe.resource);
        OnCloseRegister();
    }

    IEnumerator ShowScript()
    {
        var bubble = anim_area.script.Object.Parent!;
        bubble.Active = true;
        yield return SpeechSeconds;
        bubble.Active = false;
    }

    public IEnumerator Check_Reopen()
    {
        yield return SpeechSeconds;
    }
}
