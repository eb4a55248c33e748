using System.Numerics;
using Engine;
using Job = TOWN.ECS.Product.Item;

namespace TOWN;

// The pages know no rules: they show the workshop as they find it.
public partial class UIPopupProduct3
{
    /// <summary>Has so many copies of a template stand under a parent, named by their numbers.</summary>
    static void Provide(List<SceneObject> copies, int count, SceneObject parent, SceneObject template)
    {
        while (copies.Count < count)
        {
            copies.Add(Widget.AddChild(parent, template));
            copies[^1].Name = $"{copies.Count - 1}";
        }
        foreach (var (i, copy) in copies.Index()) copy.Active = i < count;
    }

    [Record]
    public class LIST : RecipeList
    {
        const float RestingScale = .9f, GrowSeconds = .12f;

        protected override void FillData(SceneObject card, RecipeData recipe, int index)
        {
            base.FillData(card, recipe, index);
            card.Name = $"{index}";
            var widgets = card.GetWidgetHelper().SetWidgetVisible("img_infor", !IsLocked(recipe));
            foreach (var (i, need) in widgets.GetObject("wdg_needs")!.Children.Index())
            {
                need.Active = i < recipe.materials.Count;
                if (need.Active) UIAtlasManager.Instance.Set(need, AssetHelper.GetResource(recipe.materials[i].id));
            }
            card.GetBelow<UIProductItem>()!.Interactable = !IsLocked(recipe);
            Highlight(card, false);
            card.CompleteTweens();
            ShowCount(card);
        }

        public void RefreshCount() => list.ForEach(ShowCount);

        void ShowCount(SceneObject card)
        {
            var recipe = RecipeOf(card);
            int times = BuildingWorkProduct4.TimesMakeable(recipe);
            card.GetWidgetHelper().SetWidgetVisible("img_count", !IsLocked(recipe) && times is > 0 and < int.MaxValue)
                .SetText("txt_count", times);
        }

        public void Select(int index)
        {
            if (index == SelectIndex) return;
            UnSelect();
            SelectIndex = index;
            Highlight(list[index], true);
        }

        public void UnSelect()
        {
            if (SelectIndex >= 0) Highlight(list[SelectIndex], false);
        }

        void Highlight(SceneObject card, bool on)
        {
            var widgets = card.GetWidgetHelper().SetWidgetVisible("wdg_select", on)
                .SetWidgetVisible("wdg_needs", !on && !IsLocked(RecipeOf(card)));
            var bobbing = widgets.GetObject("img_icon")!.Get<TweenPosition>()!;
            bobbing.Enabled = on;
            bobbing.Factor = 0;
            card.KillTweens();
            card.ScaleTo(on ? 1 : RestingScale, GrowSeconds);
        }
    }

    /// <summary>The chosen recipe: its time, and what it takes.</summary>
    [Record]
    public class INFO
    {
        public SceneObject board = null!;
        public SceneObject[] items = [];
        [Runtime] public RecipeData? recipe;

        public void Build(RecipeData shown, BuildingWorkProduct4 workshop)
        {
            recipe = shown;
            board.GetWidgetHelper().SetText("txt_name", shown.name)
                .SetText("txt_time", StringUtility.toTime(workshop.GetDurationInt(shown, 0, Now)))
                .SetText("txt_stock", Figures.Number(AssetHelper.GetCount(shown.id)));
            foreach (var (i, item) in items.Index())
            {
                item.Active = i < shown.materials.Count;
                if (shown.materials.Get(i) is not { } part) continue;
                int held = AssetHelper.GetCount(part.id);
                item.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(part.id))
                    .SetText("txt_count", StringUtility.toPossibleCount3(held, part.count))
                    .SetWidgetVisible("img_find", held < part.count);
            }
        }
    }

    /// <summary>The machine with the running job, and the boxes of those that wait for it.</summary>
    [Record]
    public class WORK
    {
        const float IconPunch = .6f, SlideDelay = .45f, SlideSeconds = .5f, SwallowedScale = .5f;

        static readonly string[] BoxParts = ["img_back", "img_icon", "wdg_unmade", "img_add", "img_wait"];
        static readonly string[] RunningParts = ["wdg_running", "img_time", "img_quick_button", "img_sandglass_button"];
        static readonly string[] MachineParts = [.. RunningParts, "wdg_roller", "txt_idle", "txt_full"];

        public SceneObject grid = null!, item = null!, working_item = null!;
        public float interval = 130;
        [Runtime] public List<SceneObject> list = [];

        public void Build(BuildingWorkProduct4 workshop)
        {
            bool running = workshop.entitys.Count > 0;
            // An empty queue keeps a place for the machine, too. Goods that wait for room on the shelf all lie in boxes.
            Arrange(workshop, inMachine: running || workshop.list.Count == 0 ? 1 : 0);
            if (running) SetWorking(workshop.list[0]);
            else ShowOnly(working_item, MachineParts, workshop.IsMaxComplete() ? "txt_full" : "txt_idle");
            if (!running && workshop.list.Count > 0) SetWait(0, workshop.list[0].id);
        }

        // The machine takes up one of the queue's places, whose box is left out.
        void Arrange(BuildingWorkProduct4 workshop, int inMachine)
        {
            int boxes = workshop.slot_capacity.count - inMachine;
            bool addable = workshop.slot_capacity.count < workshop.slot_capacity.total;
            Provide(list, Math.Max(boxes + (addable ? 1 : 0), workshop.list.Count - inMachine), grid, item);
            foreach (var (i, box) in list.Index())
            {
                box.CompleteTweens();
                box.Position = Vector3.UnitX * interval * i;
                box.Scale = Vector3.One;
                box.Get<Widget>()!.Alpha = 1;
                if (workshop.list.Get(i + inMachine) is { } job) SetReservation(i, job.id);
                else if (i < boxes) SetEmpty(i);
                else SetAddable(i, workshop.SlotPrice);
            }
        }

        /// <summary>All boxes move up by one, the first into the machine.</summary>
        public void PlayAnim(BuildingWorkProduct4 workshop)
        {
            Arrange(workshop, inMachine: 0);
            // It comes up anew with the next job: whoever goes on clicking, or still holds a button of it, has meant the last.
            ShowOnly(working_item, MachineParts, "wdg_roller").SetActive("img_sandglass_button", false);
            Pointer.Renew(working_item);
            foreach (var box in list)
                box.MoveLocalTo(box.Position - Vector3.UnitX * interval, SlideSeconds).Delayed(SlideDelay);
            list[0].ScaleTo(SwallowedScale, SlideSeconds).Delayed(SlideDelay);
            list[0].Get<Widget>()!.FadeTo(0, SlideSeconds).Delayed(SlideDelay);
        }

        public void SetEmpty(int box) => ShowOnly(list[box], BoxParts, "img_back");
        public void SetAddable(int box, int cash) =>
            ShowOnly(list[box], BoxParts, "img_add").SetText("txt_plus_cash", cash);
        public void SetIconPunchScale(int box) => Punch(list[box], IconPunch);

        public void SetReservation(int box, int recipe_id) => ShowOnly(list[box], BoxParts, "img_back", "img_icon")
            .SetAtlasImage("img_icon", AssetHelper.GetResource(recipe_id));

        /// <summary>The head, while the shelf has no room for it: nothing of it is made yet.</summary>
        public void SetWait(int box, int recipe_id) => ShowOnly(list[box], BoxParts, "img_back", "wdg_unmade", "img_wait")
            .SetAtlasImage("img_icon_back", AssetHelper.GetResource(recipe_id));

        public void SetWorking(Job job)
        {
            string icon = AssetHelper.GetResource(job.id);
            ShowOnly(working_item, MachineParts, [.. RunningParts, "wdg_roller"])
                .SetActive("img_sandglass_button", true)
                .SetAtlasImage("img_icon", icon).SetAtlasImage("img_icon_back", icon);
            SetWorkingAuto(job);
        }

        public void SetWorkingAuto(Job job) => ShowHurry(working_item.GetWidgetHelper()
            .SetText("txt_time", TimeLeft(job))
            .SetImageFill("img_gauge", Done(job)).SetImageFill("img_icon", Done(job)), job);
    }

    /// <summary>The shelf.</summary>
    [Record]
    public class COMPLETE
    {
        const float IconPunch = .6f;

        static readonly string[] Parts = ["img_box", "wdg_product_fx", "img_icon", "img_plus", "img_lock"];

        public SceneObject grid = null!, item = null!;
        /// <summary>Goods have been finished, and are still to be shown.</summary>
        [Runtime] public bool is_need_update;
        [Runtime] public int update_index, update_recipe_id;
        [Runtime] public List<SceneObject> list = [];

        public void Build(BuildingWorkProduct4 workshop)
        {
            var places = workshop.complete_list;
            is_need_update = false;
            Provide(list, Math.Max(places.Count, workshop.complete_capacity.total), grid, item);
            for (int i = 0; i < list.Count; i++)
            {
                if (places.Get(i) > 0) SetComplete(i, places[i]);
                else if (i < places.Count) SetEmpty(i);
                else if (i == places.Count) SetAddable(i, workshop.ShelfPrice);
                else SetLock(i);
            }
        }

        public void Expect(int place, int recipe_id)
        {
            is_need_update = true;
            update_index = place;
            update_recipe_id = recipe_id;
        }

        public SceneObject? GetItem(int place) => list.Get(place);
        public void SetEmpty(int place) => ShowOnly(list[place], Parts, "img_box");
        public void SetLock(int place) => ShowOnly(list[place], Parts, "img_lock");
        public void SetAddable(int place, int cash) =>
            ShowOnly(list[place], Parts, "img_plus").SetText("txt_cash", cash);
        public void SetIconPunchScale(int place) => Punch(list[place], IconPunch);

        public void SetComplete(int place, int recipe_id) =>
            ShowOnly(list[place], Parts, "img_box", "wdg_product_fx", "img_icon")
                .SetAtlasImage("img_icon", AssetHelper.GetResource(recipe_id));
    }

    /// <summary>The foreman, who cheers for finished goods.</summary>
    [Record]
    public class NPC
    {
        public Animator anim = null!;

        public void init() => anim.Play("npc1");
        public void complete() => anim.SetTrigger("Complete");
    }
}
