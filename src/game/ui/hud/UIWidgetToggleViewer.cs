using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>A bubble with a detail, hanging under the control that asked for it until the next touch anywhere, also on that control.</summary>
public class UIWidgetToggleViewer : Component
{
    const float Margin = 12;

    /// <summary>A page with a heading and a bar.</summary>
    public abstract class GaugePage
    {
        public SceneObject main = null!;
        public Label level = null!, exp = null!;
        public Slider gauge = null!;

        /// <summary>A total of 0 means that there is nothing higher.</summary>
        protected void Fill(string title, int reached, int total)
        {
            reached = Math.Max(0, reached);
            level.Text = title;
            exp.Text = total > 0 ? $"{reached:N0}/{total:N0}" : Localization.Get("218 MAX");
            gauge.Value = total > 0 ? reached / (float)total : 1;
        }
    }

    [Record]
    public class LEVEL_EXP : GaugePage
    {
        public void Build()
        {
            var info = User.me.info;
            int total = info.Rank < UserHelper.GetRankMax() ? UserHelper.GetRankData(info.Rank).exp_total : 0;
            Fill(Figures.Level(info.Rank), info.Exp, total);
        }
    }

    [Record]
    public class TOWN_EXP : GaugePage
    {
        // Counted from nothing, as the HUD's own bar is.
        public void Build()
        {
            var ranks = GameDatabase.Instance.map_deco_scores[SceneTown.map_id];
            if (ranks.FindLast(rank => rank.exp <= UserHelper.GetTownExp()) is not { } row) return;
            Fill(Localization.Format("hud.town_rank", row.rank), UserHelper.GetTownExp(), row.exp_total > 0 ? row.exp + row.exp_total : 0);
        }
    }

    /// <summary>A row of rewards; each cell is named after its id.</summary>
    [Record]
    public class SIMPLE_REWARD
    {
        public SceneObject main = null!, item = null!;

        readonly List<SceneObject> list = [];

        public void Begin()
        {
            foreach (var cell in list) cell.DestroyNow();
            list.Clear();
        }

        public void Build(IEnumerable<Item> rewards)
        {
            foreach (var reward in rewards)
            {
                var cell = Engine.Widget.AddChild(main, item);
                FillData(cell, reward);
                list.Add(cell);
            }
        }

        static void FillData(SceneObject cell, Item reward)
        {
            cell.Name = $"{reward.id}";
            cell.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(reward.id)).SetText("txt_count", $"{reward.count:N0}")
                .SetActive("img_shard_bg", (KZMType)IDHelper.GetType(reward.id) == KZMType.Shard);
        }
    }

    public static UIWidgetToggleViewer Instance { get; private set; } = null!;

    public Engine.Widget main = null!;
    public LEVEL_EXP level_exp = new();
    public TOWN_EXP town_exp = new();
    public SIMPLE_REWARD simple_reward = new();

    SceneObject? current_open, _target;
    /// <summary>Whose bubble the touch at hand has shut: its click would bring it back.</summary>
    SceneObject? _shut;
    Vector3 _offset;
    long _openedAt;

    protected override void Awake() => Instance = this;

    /// <summary>Shows the bubble empty, or shuts it when it was open for the same target. The caller then picks what it holds.</summary>
    public void Open(SceneObject recieve, Vector3 offset)
    {
        Pointer.Renew(recieve.Parent!);     // its next click does the opposite; a bar beside it may have been clicked
        bool again = recieve == (main.Object.Active ? _target : _shut);
        Close();
        if (again) return;
        (_target, _offset, _openedAt) = (recieve, offset, Time.Frame);
        main.Object.Active = true;
    }

    public void Close()
    {
        Turn(null);
        main.Object.Active = false;
    }

    public void view_level_exp()
    {
        Turn(level_exp.main);
        level_exp.Build();
    }

    public void view_town_exp()
    {
        Turn(town_exp.main);
        town_exp.Build();
    }

    /// <summary>Shows what a tapped reward looks like, if it is a building or its shard.</summary>
    public void OnViewPreview(SceneObject btn)
    {
        int id = StringUtility.GetID(btn.Name);
        if (id.IsIDType(KZMType.Building) || id.IsIDType(KZMType.Shard)) BuildingCard.Preview(id);
    }

    public void view_simple_reward(IEnumerable<Item> list)
    {
        simple_reward.Begin();
        Turn(simple_reward.main);
        simple_reward.Build(list);
    }

    void Turn(SceneObject? page)
    {
        if (current_open != null) current_open.Active = false;
        current_open = page;
        if (page != null) page.Active = true;
    }

    protected override void LateUpdate()
    {
        bool touched = Input.AnyDown && !Pointer.IsEcho && Time.Frame != _openedAt;
        if (touched) _shut = main.Object.Active ? _target : null;
        else if (Input.Touches.Count == 0) _shut = null;
        if (!main.Object.Active) return;
        if (touched || _target == null)
        {
            Close();
            return;
        }
        var at = UITools.GetPosition(_target);
        float half = main.Width / 2f + Margin, top = at.Y + _offset.Y;
        // Where there is no room below the target, the bubble stands over it.
        if (top < main.Height + Margin) top = at.Y + (_target.Get<Engine.Widget>()?.Height ?? 0) / 2 + main.Height + Margin;
        Object.Position = new(Math.Clamp(at.X + _offset.X, half, UITools.Width - half), top, 0);
    }

    protected override void OnFocus(bool focused) => Close();
}
