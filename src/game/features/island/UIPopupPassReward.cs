using System.Collections;
using Engine;
using UI;

namespace TOWN;

/// <summary>
/// Unwraps the reward of a stage and that of the pass. It only shows them: whoever opens it hands them out when it hears
/// that they were collected.
/// </summary>
public class UIPopupPassReward : UIPopupBase
{
    const float Unwrapping = 1.5f, Between = .2f, BeforeButton = .5f;

    public SceneObject pass_reward_item = null!, reward_item = null!, reward_button = null!;
    public Animator animator = null!;
    public Flow grid = null!;

    bool isReward, isCloseClickable;
    Item? pass_reward_data, reward_data;
    Action? onComplete;

    public static UIPopupPassReward? Popup(string name)
    {
        if (UIPopupRoot.Activate<UIPopupPassReward>(name) is not { } popup) return null;
        popup.pass_reward_data = popup.reward_data = null;
        return popup;
    }

    public UIPopupPassReward SetPassReward(Item item) => With(pass_reward_data = item);
    public UIPopupPassReward SetReward(Item item) => With(reward_data = item);
    public UIPopupPassReward SetComplete(Action action) => With(onComplete = action);

    UIPopupPassReward With<T>(T stored) => this;

    public void Open()
    {
        reward_button.Active = isReward = isCloseClickable = false;
        Build();
        StopRoutine("_Play");
        StartRoutine("_Play");
        Begin();
    }

    public void Build()
    {
        pass_reward_item.Active = reward_item.Active = false;
        if (pass_reward_data != null) Paint(pass_reward_item, pass_reward_data);
        if (reward_data != null) Paint(reward_item, reward_data);
        grid.LayoutNow();
    }

    public static void Paint(SceneObject slot, Item item) => slot.GetWidgetHelper()
        .SetItemImage("img_icon", item.id).SetText("txt_count", Figures.Count(item.count))
        .SetAtlasImage("img_item_type", IDHelper.GetType(item.id) == (int)KZMType.Shard ? "icon_puzzle_back" : "box_alpha");

    public void OnReward()
    {
        if (!isCloseClickable || isReward) return;
        isReward = true;
        SoundManager2.Instance.Play("pickup_2");
    }

    IEnumerator _Play()
    {
        animator.Play("gift_box", 0);
        yield return Unwrapping;
        if (pass_reward_data != null)
        {
            pass_reward_item.Active = true;
            yield return Between;
        }
        reward_item.Active = reward_data != null;
        yield return BeforeButton;
        reward_button.Active = isCloseClickable = true;
        while (!isReward) yield return null;
        Fly(pass_reward_item, pass_reward_data);
        Fly(reward_item, reward_data);
        var done = onComplete;
        onComplete = null;
        done?.Invoke();
        Close();
    }

    static void Fly(SceneObject slot, Item? item)
    {
        if (item == null) return;
        BaseObjectMovement.delay = 0;
        Flights.Send(item, UIPosition.Instance.GetLocalPosition(slot));
        slot.Active = false;
    }

    public void Close()
    {
        isReward = isCloseClickable = false;
        End(true);
    }

    /// <summary>Only collecting closes it.</summary>
    public override void Esc() { }
}
