using System.Collections;
using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// Help in three pictures, which come one after the other. It can be closed once all are there; a tap hurries
/// them.
/// </summary>
public class UIPopupGuide : UIPopupBase
{
    const float GrowSeconds = .5f, PictureDelay = .5f, WordsDelay = .75f, LastPanelSeconds = 1.4f, RestSeconds = .1f;
    const float ArrowDelay = .75f, ArrowFadeSeconds = .3f, ArrowGlideSeconds = .5f, ArrowHeight = 73;
    const string PopSound = "pop_2";

    [Record]
    public class LIST
    {
        public SceneObject[] items = [];
        public Sprite[] arrows = [];
        public Label title = null!, sub_title = null!;

        public List<Sprite> sprite_list =>
            field ??= [.. items.Select(item => item.GetWidgetHelper().Get<Sprite>("img_icon")!)];
        public List<Label> label_list =>
            field ??= [.. items.Select(item => item.GetWidgetHelper().Get<Label>("txt_title")!)];

        public void Build(GuideData data)
        {
            title.Text = data.title;
            sub_title.Text = StringUtility.ConvertSchema(data.sub_title);
            foreach (var (item, subject) in items.Zip(data.subjects))
                item.GetWidgetHelper().SetAtlasImage("img_icon", subject.resource)
                    .SetText("txt_title", StringUtility.ConvertSchema(subject.title));
            foreach (var part in (Widget[])[.. sprite_list, .. label_list, .. arrows])
            {
                part.Object.KillTweens();
                part.Alpha = 0;
            }
        }

        public void Show(int panel)
        {
            Grow(sprite_list[panel], PictureDelay).OnStart(() => SoundManager2.Instance.Play(PopSound));
            Grow(label_list[panel], WordsDelay);
        }

        public void Finish(int panel)
        {
            sprite_list[panel].Object.CompleteTweens();
            label_list[panel].Object.CompleteTweens();
        }

        static Tweener Grow(Widget part, float delay)
        {
            part.Alpha = 1;
            part.Object.Scale = Vector3.UnitZ;
            return part.Object.ScaleTo(1, GrowSeconds).Eased(Ease.OutBack).Delayed(delay);
        }
    }

    /// <summary>The pace of the guides of one type.</summary>
    [Record]
    public class GUIDE_TYPE
    {
        public int type = 1;
        public bool showArrow = true;
        public float waitTime = .5f;
    }

    public LIST list = new();
    public SceneObject close_button = null!;
    public GUIDE_TYPE[] guideTypes = [];

    [Runtime] public int id;
    /// <summary>The end of the pause that runs, in ticks of the game's clock.</summary>
    [Runtime] public long next_time;
    [Runtime] public bool showMainUiAfterClose = true;

    Action? onClose;

    public void Open(int id) => Open(id, true, null);
    public void OpenNotInMaine(int id) => Open(id, false, null);

    public void Open(int id, bool showMainUiAfterClose, Action? onClose)
    {
        var data = GameDatabase.Instance.guides.Find(row => row.id == id);
        if (data == null)
        {
            End(showMainUiAfterClose);
            throw new InvalidDataException($"There is no guide {id}");
        }
        this.id = id;
        this.onClose = onClose;
        this.showMainUiAfterClose = showMainUiAfterClose;
        close_button.Active = false;
        list.Build(data);
        StopRoutines();
        StartRoutine(_Play(data.type));
        Begin();
    }

    public void Close()
    {
        StopRoutines();
        // A page that has opened behind it, such as the one for placing, stays.
        End(showMainUiAfterClose && UIPageManager.Instance.Current < 0);
        // The first level-up has left it to this guide to let the story go on.
        if (id == Guide.LevelGuide) GameEvent.Publish(GameEvent.BEHAVIOUR.CHAPTER_ADVANCE, count: 1);
        var afterwards = onClose;
        onClose = null;
        afterwards?.Invoke();
    }

    public void OnClose() => Close();

    public override void Esc()
    {
        if (close_button.Active) Close();
    }

    protected override void Update()
    {
        long left = next_time - TimeControl.Now;
        if (!Input.AnyDown || left <= 0) return;
        if (left > TimeSpan.TicksPerSecond) SoundManager2.Instance.Play(PopSound);
        next_time = TimeControl.Now;
    }

    IEnumerator _Play(int type)
    {
        var pace = Array.Find(guideTypes, known => known.type == type) ?? guideTypes[0];
        list.Show(0);
        yield return pace.showArrow
            ? _ShowArrow(list.arrows[0], from: -200, to: -155, pace.waitTime)
            : Pause(pace.waitTime);
        list.Finish(0);
        list.Show(1);
        yield return type is 0 or 1
            ? _ShowArrow(list.arrows[1], from: 100, to: 155, pace.waitTime)
            : Pause(pace.waitTime);
        list.Finish(1);
        list.Show(2);
        yield return Pause(LastPanelSeconds);
        list.Finish(2);
        yield return Pause(RestSeconds);
        close_button.Active = true;
        close_button.CompleteTweens();
        close_button.Scale = Vector3.One;
        close_button.PunchScale(new(.2f), .3f, vibrato: 1);
    }

    IEnumerator _ShowArrow(Sprite arrow, float from, float to, float seconds)
    {
        var body = arrow.Object;
        body.Scale = new(1, .5f, 1);
        body.Position = new(from, ArrowHeight, 0);
        arrow.FadeTo(1, ArrowFadeSeconds).Delayed(ArrowDelay);
        body.ScaleTo(1, ArrowFadeSeconds).Delayed(ArrowDelay);
        body.MoveLocalTo(Vector3.UnitX * to, ArrowGlideSeconds, Axes.X).Delayed(ArrowDelay);
        yield return Pause(seconds);
        body.CompleteTweens();
    }

    IEnumerator Pause(float seconds)
    {
        next_time = TimeControl.Now + (long)(seconds * TimeSpan.TicksPerSecond);
        while (TimeControl.Now < next_time) yield return null;
    }
}
