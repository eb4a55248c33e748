using System.Collections;
using Engine;

namespace TOWN;

/// <summary>A lesson in one picture, which can be left after a moment.</summary>
public class UIPopupTutorial : UIPopup
{
    const float ReadingSeconds = 2;

    /// <summary>The numbers of the lessons, in the order of their pictures.</summary>
    static readonly int[] Lessons = [0, 2, 3, 5];

    public int tutorial_count;
    public SceneObject[] guides = [];
    public SceneObject ok_button = null!;

    public void SetTutorial(int index) => tutorial_count = index;

    public override void Open()
    {
        ok_button.Active = false;
        foreach (var (lesson, page) in Lessons.Zip(guides)) page.Active = lesson == tutorial_count;
        StopRoutines();
        StartRoutine(_ButtonActive(ReadingSeconds));
        Begin();
    }

    IEnumerator _ButtonActive(float seconds)
    {
        yield return seconds;
        ok_button.Active = true;
    }

    public override void Close()
    {
        tutorial_count = -1;
        base.Close();
    }
}

/// <summary>A lesson in a picture or in a short film, which has to be watched once.</summary>
public class UIPopupTutorial2 : UIPopup
{
    const float ReadingSeconds = 1;

    static readonly int[] Pictures = [1, 10001, 10002, 10003, 10004, 10007, 10008, 10060];
    static readonly int[] Films = [10020, 10026, 10047, 10032];

    public int tutorial_id = -1, current_index = -1;
    public SceneObject[] animations = [], ok_button = [];
    public Label title = null!;
    public POPUP popup = new();

    [Record]
    public class POPUP
    {
        public SceneObject main = null!, button = null!;
        public SceneObject[] images = [];
    }

    /// <summary>A lesson without a title of its own keeps the last.</summary>
    public void SetTutorial(int id)
    {
        tutorial_id = id;
        if (Texts.Has($"lesson.title.{id}")) title.Text = Localization.Get($"lesson.title.{id}");
    }

    public void Open(int id)
    {
        SetTutorial(id);
        Open();
    }

    public override void Open() => OpenTutorial();

    void OpenTutorial()
    {
        int picture = Array.IndexOf(Pictures, tutorial_id);
        current_index = Array.IndexOf(Films, tutorial_id);
        if (picture < 0 && current_index < 0)
        {
            Close();
            return;
        }
        popup.main.Active = picture >= 0;
        foreach (var (index, image) in popup.images.Index()) image.Active = index == picture;
        foreach (var (index, film) in animations.Index()) film.Active = index == current_index;
        StopRoutines();
        StartRoutine(picture >= 0 ? PopupCloseButtonActive() : LetWatch(animations[current_index]));
        Begin();
    }

    IEnumerator PopupCloseButtonActive()
    {
        popup.button.Active = false;
        yield return ReadingSeconds;
        popup.button.Active = true;
        AllowOk(true);
    }

    IEnumerator LetWatch(SceneObject film)
    {
        AllowOk(false);
        var animator = film.Get<Animator>()!;
        yield return new WaitForAnimator(animator, animator.State.Id);
        AllowOk(true);
    }

    void AllowOk(bool allowed)
    {
        foreach (var button in ok_button) button.Get<Button>()!.Interactive = allowed;
    }

    public override void Esc()
    {
        if (Array.Exists(ok_button, button => button.Get<Button>()!.Interactive)) Close();
    }

    public override void Close()
    {
        popup.main.Active = false;
        tutorial_id = current_index = -1;
        base.Close();
    }
}
