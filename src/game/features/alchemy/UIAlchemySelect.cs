using System.Numerics;
using Engine;

namespace TOWN.ALCHEMY;

/// <summary>The slots of the chosen material. One that is emptied stays a gap, and is filled first.</summary>
public class UIAlchemySelect : Component
{
    /// <summary>Its children are the slots.</summary>
    public SceneObject items = null!;
    [Runtime] public Action? onChange;

    DATA[] Slots => field ??= new DATA[items.Children.Count];

    public List<DATA> SelectList => [.. Slots.Where(pick => pick.id != 0)];
    public bool IsFull => Array.TrueForAll(Slots, pick => pick.id != 0);

    public void AddItem(DATA pick)
    {
        int free = Array.FindIndex(Slots, slot => slot.id == 0);
        if (free < 0) return;
        Slots[free] = pick;
        items.Children[free].CompleteTweens();
        items.Children[free].PunchScale(new(.2f), .3f, vibrato: 1);
        Print();
    }

    public void OnSelect(SceneObject slot)
    {
        Slots[slot.SiblingIndex] = default;
        Print();
    }

    public void Clear()
    {
        Array.Clear(Slots);
        Print();
    }

    public void Tint(Color color)
    {
        foreach (var slot in items.Children) slot.GetWidgetHelper().SetImageColor("img_color", color);
    }

    void Print()
    {
        foreach (var (slot, pick) in items.Children.Zip(Slots))
        {
            var view = slot.GetWidgetHelper().SetActive("img_empty", pick.id == 0).SetActive("wdg_item", pick.id != 0);
            if (pick.id == 0) continue;
            view.SetAtlasImage("img_select", AssetHelper.GetResource(pick.id)).SetText("txt_count", Figures.Count(pick.count));
        }
        onChange?.Invoke();
    }
}

/// <summary>The alchemy rank, and behind its gauge a paler one for what the chosen material would add.</summary>
public class UIAlchemyRank : Component
{
    UIWidgetHelper Widgets => Object.GetWidgetHelper();

    public static string Title(int rank) =>
        rank < GameDatabase.Instance.alchemy_ranks[^1].rank ? Figures.Level(rank) : Figures.HighestLevel;

    public static float ShareOf(BuildingWorkAlchemy work, int added = 0) =>
        work.IsTopRank ? 1 : Math.Min(1, (work.exp + added) / (float)work.RankData.exp_max);

    public void Set(BuildingWorkAlchemy work, int added = 0) => Set(work.rank, ShareOf(work), ShareOf(work, added));

    public void Set(int rank, float share, float ghost) =>
        Widgets.SetText("txt_rank", Title(rank)).SetImageFill("img_exp", share).SetImageFill("img_ghost", ghost);
}

/// <summary>The slot for an ingot, which adds a share to the coins, and the list from which it is filled.</summary>
public class UIAlchemyIngotSelector : Component
{
    public SceneObject main = null!;
    public UIRepeater grid = null!;

    public int IngotID { get; private set; }
    public float Bonus => Ingots.Find(ingot => ingot.id == IngotID)?.value ?? 0;

    static List<TownGlobalSetting.ALCHEMY.ITEM> Ingots => TownGlobalSetting.Instance.alchemy.ingots;

    public void OnOpenIngot()
    {
        if (IngotID > 0) ReleaseIngot();
        else Open();
    }

    void Open()
    {
        main.Active = true;
        grid.Show(Ingots, (option, ingot) =>
        {
            option.Object.Name = $"{ingot.id}";
            option.SetAtlasImage("img_icon", AssetHelper.GetResource(ingot.id))
                .SetText("txt_value", Percent(ingot.value))
                .SetText("txt_name", AssetHelper.GetName(ingot.id))
                .SetText("txt_count", Figures.Number(AssetHelper.GetCount(ingot.id)));
        });
    }

    static string Percent(float share) => $"+{share * 100:0.#}%";

    public void Close() => main.Active = false;

    public void OnIngotSelect(SceneObject option)
    {
        int id = StringUtility.GetID(option.Name);
        if (UIPopupBuyProduct.Check([new(id, 1)], Bought, Open)) RefreshIngotSlot(id);

        void Bought()
        {
            if (AssetHelper.GetCount(id) < 1) GameEvent.Obtain(id, 1);      // one may have come while he was asked
            RefreshIngotSlot(id);
        }
    }

    public void ReleaseIngot() => RefreshIngotSlot(0);

    void RefreshIngotSlot(int id)
    {
        IngotID = id;
        Close();
        var slot = Object.GetWidgetHelper().SetActive("wdg_empty", id < 1).SetActive("wdg_select", id > 0);
        if (id > 0) slot.SetAtlasImage("img_icon", AssetHelper.GetResource(id)).SetText("txt_bonus", Percent(Bonus));
    }
}

/// <summary>What is seen of a roll: the material flies into the brew, and Mao stirs it.</summary>
public class UIAlchemyMergeAnimation : Component
{
    const float Spacing = 140, Height = 230, Hover = .5f, Flight = .6f, Stagger = .1f;

    /// <summary>Its children are the pictures of the material.</summary>
    public SceneObject widgets = null!;

    static SceneObject Mao => SceneTownNpc.Instance.Mao;

    public void Play(List<DATA> list)
    {
        Object.Active = true;
        foreach (var (index, picture) in widgets.Children.Index())
        {
            picture.KillTweens();
            picture.Active = index < list.Count;
            if (!picture.Active) continue;
            float side = index - (list.Count - 1) / 2f;
            picture.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(list[index].id));
            picture.Position = new(side * Spacing, Height - side * side * 16, 0);
            picture.Scale = Vector3.One;
            Tweens.Sequence(picture).Wait(Hover + index * Stagger)
                .Append(picture.MoveLocalTo(Vector3.Zero, Flight).Eased(Ease.InBack))
                .Join(picture.ScaleTo(.25f, Flight).Eased(Ease.InBack))
                .Call(() => Land(picture));
        }
    }

    static void Land(SceneObject picture)
    {
        picture.Active = false;
        SoundManager2.Instance.Play("pop_2");
    }

    public void Close() => Object.Active = false;

    /// <summary>Mao steps up to the brew, on the side on which he does not hide it.</summary>
    public static void PlayNpcAni(BuildingWorkBrewing work)
    {
        var place = work.Object.FindDeep("mao")!.WorldPosition;
        Mao.WorldPosition = place;
        Mao.LookAt(work.Brew.WorldPosition with { Y = place.Y });
        SceneTownNpc.PlayMotion(Mao, "play");
    }

    public static void PlayNpcRewardAni()
    {
        Mao.Forward = SceneTown.Instance.camera.GetCameraDirection();
        SceneTownNpc.PlayMotion(Mao, "reward");
    }

    /// <param name="moved">Hears where he stood, and where he stands now.</param>
    public static void StopNpcAni(Action<Vector3, Vector3>? moved = null)
    {
        var from = Mao.WorldPosition;
        SceneTownNpc.PlayMotion(Mao, "idle");
        var post = SceneTownNpc.Instance.npcs.Find(npc => npc.job == KZMJob.ALCHEMY)!;
        post.Init();
        moved?.Invoke(from, post.pivot.WorldPosition);
    }
}
