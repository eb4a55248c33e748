using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>A bubble with a detail, hanging under the control that asked for it until the next touch anywhere.</summary>
public class UIWidgetToggleViewer : Component
{
    const float Margin = 12;

    public static UIWidgetToggleViewer Instance { get; private set; } = null!;

    public Engine.Widget main = null!;
    public SceneObject gauge_page = null!, text = null!, reward_page = null!, item = null!;

    long _openedAt;

    UIWidgetHelper Widgets => Object.GetWidgetHelper();

    protected override void Awake() => Instance = this;

    public void Open(SceneObject recieve, Vector3 offset)
    {
        Object.Position = UITools.GetPosition(recieve) + offset;
        (main.Object.Active, gauge_page.Active, text.Active, reward_page.Active) = (true, false, false, false);
        _openedAt = Time.Frame;
    }

    public void Close() => main.Object.Active = false;

    public void view_level_exp()
    {
        var info = User.me.info;
        ShowGauge(Localization.Format("hud.level", info.Rank), info.Exp, UserHelper.GetRankData(info.Rank).exp_total);
        view_text(Localization.Get("hud.about.level"));
    }

    public void view_town_exp()
    {
        if (User.me.info.GetTownRankData() is not { } row) return;
        ShowGauge(Localization.Format("hud.town_rank", row.rank), UserHelper.GetTownExp(), row.exp_total > 0 ? row.exp + row.exp_total : 0);
        view_text(Localization.Get("hud.about.town_rank"));
    }

    public void view_text(string words)
    {
        text.Active = true;
        text.Get<Label>()!.Text = words;
    }

    public void view_simple_reward(IEnumerable<Item> list)
    {
        foreach (var old in reward_page.Children.Where(cell => cell != item).ToList()) old.DestroyNow();
        reward_page.Active = true;
        foreach (var reward in list)
        {
            var cell = Engine.Widget.AddChild(reward_page, item);
            cell.Name = $"{reward.id}";
            cell.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(reward.id)).SetText("txt_count", $"{reward.count:N0}");
        }
    }

    void ShowGauge(string title, int exp, int total)
    {
        gauge_page.Active = true;
        exp = Math.Max(0, exp);
        Widgets.SetText("txt_title", title).SetSlider("slider_exp", total > 0 ? exp / (float)total : 1)
            .SetText("txt_value", total > 0 ? $"{exp:N0} / {total:N0}" : Localization.Get("218"));
    }

    protected override void LateUpdate()
    {
        if (!main.Object.Active) return;
        if (Input.AnyDown && Time.Frame != _openedAt) Close();
        float half = main.Width / 2f + Margin;
        Object.Position = Object.Position with { X = Math.Clamp(Object.Position.X, half, UITools.Width - half) };
    }

    protected override void OnFocus(bool focused) => Close();
}
