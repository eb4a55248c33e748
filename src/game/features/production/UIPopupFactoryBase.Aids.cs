using System.Numerics;
using Engine;
using USER;
using Job = TOWN.ECS.Product.Item;

namespace TOWN;

// The small pages that both popups have. Their layouts are the templates of lib/production.xml.
public abstract partial class UIPopupFactoryBase
{
    /// <summary>Of some parts of a place, makes these visible and no others.</summary>
    public static UIWidgetHelper ShowOnly(SceneObject place, string[] parts, params ReadOnlySpan<string> shown)
    {
        var widgets = place.GetWidgetHelper();
        foreach (string part in parts) widgets.SetWidgetVisible(part, shown.Contains(part));
        return widgets;
    }

    protected static void Punch(SceneObject place, float by)
    {
        var icon = place.GetWidgetHelper().GetObject("img_icon")!;
        icon.CompleteTweens();
        icon.PunchScale(new(by), seconds: .5f, vibrato: 3, elasticity: .3f);
    }

    protected static string TimeLeft(Job job) => StringUtility.ShardMyShoptoTime(job.Remaining(Now));

    /// <summary>A job that was shortened begins partly done.</summary>
    protected static float Done(Job job) => 1 - job.Remaining(Now) / (float)Math.Max(1, job.Duration);

    /// <summary>Fills the two buttons that hurry a job; what the player cannot pay is red.</summary>
    protected static void ShowHurry(UIWidgetHelper widgets, Job job)
    {
        int cash = BuildingWorkFactoryBase.PriceToFinish(job);
        var colors = ColorPool.Instance.popup;
        widgets.SetWidgetVisible("wdg_quick", cash > 0).SetWidgetVisible("wdg_free", cash < 1)
            .SetText("txt_cash", cash)
            .SetTextColor("txt_cash", User.me.info.Cash < cash ? colors.red : colors.white)
            .SetText("txt_sandglass", 1)
            .SetTextColor("txt_sandglass", User.me.info.Point < 1 ? colors.red : colors.white);
    }

    /// <summary>The card over a running job.</summary>
    [Record]
    public class WORK_INFO
    {
        const float Margin = 6;

        public SceneObject main = null!;
        /// <summary>The slot that it shows; -1 while it is closed.</summary>
        [Runtime] public int SelectIndex = -1;

        /// <summary>The middle of that slot.</summary>
        Vector3 _place;

        public void Setting(Job job, long seconds) => ShowHurry(main.GetWidgetHelper()
            .SetText("txt_name", AssetHelper.GetName(job.id))
            .SetText("txt_exp", Figures.Number(AssetHelper.GetRewardEXP(job.id) * job.count))
            .SetText("txt_time", StringUtility.toTime((int)seconds * job.count)), job);

        public void Open(Vector3 position, int index)
        {
            SelectIndex = index;
            main.Active = true;
            main.WorldPosition = position;
            _place = main.Position;
            StayOnScreen();
        }

        /// <summary>In a narrow window the first and the last slot are nearer to the edge than half the card is wide.</summary>
        public void StayOnScreen()
        {
            if (!main.Active) return;
            main.Position = _place;
            float half = main.Find("Sprite")!.Get<Engine.Widget>()!.Width / 2f + Margin, at = UITools.GetPosition(main).X;
            main.Position += Vector3.UnitX * (Math.Clamp(at, half, UITools.Width - half) - at);
        }

        public void Close()
        {
            SelectIndex = -1;
            main.Active = false;
        }
    }

    /// <summary>What the building's four options bring.</summary>
    [Record]
    public class UPGRADE_INFO
    {
        static readonly string[] Explanations = ["208 More gold", "210 More experience", "211 Faster production", "213 Chance of extra goods"];

        public SceneObject main = null!, detail = null!;
        /// <summary>Its children are the options, named by their numbers.</summary>
        public SceneObject infos = null!;
        public Label detail_label = null!;

        public void Open(int building_id)
        {
            main.Active = true;
            CloseDetail();
            main.GetWidgetHelper().SetText("txt_upgrade_how", UIPopupBuildingUpgrade.WayToOptions);
            foreach (var (i, option) in infos.Children.Index())
            {
                int percent = BuffHelper.GetUpgradeValue(User.me, building_id, (BuildingUpgradeBuff)i);
                option.GetWidgetHelper().SetText("txt_value", $"{percent}%");
            }
        }

        public void OpenDetail(SceneObject option)
        {
            CloseDetail();      // that of another option may still be read
            detail.Active = true;
            detail.WorldPosition = option.WorldPosition;
            detail_label.Text = Localization.Get(Explanations[StringUtility.GetID(option.Name)]);
        }

        public void Close() => main.Active = false;
        public void CloseDetail() => detail.Active = false;
    }

    /// <summary>The foreman of the map that is shown.</summary>
    [Record]
    public class PORTRAIT
    {
        static readonly string[] Foremen = ["icon_cha_gerold", "icon_cha_raymond"];

        public Sprite root = null!;

        public void Setting() => UIAtlasManager.Instance.Set(root, Foremen[SceneTown.map_id]);
    }

    /// <summary>The word that rises from a job after a sandglass.</summary>
    [Record]
    public class TOAST
    {
        const float Seconds = 1, Rise = 50;

        public SceneObject item = null!;

        public void Add(SceneObject over)
        {
            var word = Engine.Widget.AddChild(item.Parent!, item);
            word.WorldPosition = over.WorldPosition;
            word.MoveLocalTo(word.Position + Vector3.UnitY * Rise, Seconds);
            word.Destroy(delay: Seconds);
        }
    }

    /// <summary>An order fades from its card to its place.</summary>
    [Record]
    public class ANIM
    {
        const float Seconds = 1, EndScale = .7f;

        public SceneObject item = null!;

        public void AddProduct(int id, SceneObject start, SceneObject end)
        {
            var icon = Engine.Widget.AddChild(item.Parent!, item);
            icon.WorldPosition = start.WorldPosition;
            UIAtlasManager.Instance.Set(icon, AssetHelper.GetResource(id));
            icon.MoveTo(end.WorldPosition, Seconds);
            icon.ScaleTo(EndScale, Seconds);
            icon.Get<Sprite>()!.FadeTo(0, Seconds);
            icon.Destroy(delay: Seconds);
            SoundManager2.Instance.Play("pop_2");
        }
    }
}
