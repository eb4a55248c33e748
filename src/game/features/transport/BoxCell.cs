using Engine;

namespace TOWN;

/// <summary>Paints the templates OrderBox and Parcel.</summary>
public static class BoxCell
{
    const float ShakeSeconds = .5f, ShakeReach = 12;

    /// <summary>In a lesson the player has whatever is asked for.</summary>
    public static int Held(BuildingWorkBoxes.ITEM order) =>
        UIPopupBase.IsTutorial ? order.total : AssetHelper.GetCount(order.id);

    public static string IconOf(BuildingWorkBoxes.ITEM order) =>
        AssetHelper.GetResource(AssetHelper.Valide(order.id) ? order.id : BuildingWorkBoxes.Coconut);

    /// <summary>Waiting for its goods, or for help; helped and to be collected; or shut.</summary>
    public static void Paint(SceneObject cell, BuildingWorkBoxes.ITEM order, GameSparksHelps.BASE? help)
    {
        bool helped = !order.complete && help != null && help.IsClear() && AssetHelper.Valide(order.id);
        Paint(cell, order, asked: help != null, helped ? HelperName(help!.helper) : null);
        if (helped) cell.GetWidgetHelper().SetTexture("tex_photo", PhotoOf(help!.helper));
    }

    /// <param name="helper">The name of who has filled it, until the player has collected that.</param>
    public static void Paint(SceneObject cell, BuildingWorkBoxes.ITEM order, bool asked, string? helper)
    {
        bool waiting = !order.complete && helper == null;
        cell.GetWidgetHelper().SetActive("img_plus", false).SetActive("img_cap", order.complete)
            .SetActive("img_icon", waiting).SetAtlasImage("img_icon", IconOf(order))
            .SetActive("img_fill", waiting)
            .SetText("txt_count", StringUtility.toPossibleCount3(Held(order), order.total))
            .SetActive("img_complete", waiting && Held(order) >= order.total)
            .SetActive("img_help", waiting && asked)
            .SetActive("tex_helper", helper != null).SetText("txt_helper", helper ?? "");
    }

    /// <summary>A box that opens with so many friends.</summary>
    public static void PaintClosed(SceneObject cell, int friends)
    {
        Paint(cell, new(), asked: false, helper: null);
        cell.GetWidgetHelper().SetActive("img_cap", false).SetActive("img_plus", true).SetText("txt_cash", friends);
    }

    public static void PaintParcel(SceneObject parcel, Item reward, bool taken) => parcel.GetWidgetHelper()
        .SetActive("wdg_product_fx", !taken).SetActive("img_icon", !taken).SetActive("txt_count", !taken)
        .SetAtlasImage("img_icon", AssetHelper.GetResource(reward.id)).SetText("txt_count", Figures.Count(reward.count));

    public static bool IsRichFriend(USER.Info? helper) => helper != null && TownRichFriend.IsFirst(helper.player_id);

    public static string HelperName(USER.Info? helper)
    {
        const int RichFriendName = 20601;
        if (IsRichFriend(helper)) return GameDatabase.Instance.language[RichFriendName];
        // He may call himself otherwise by now.
        return helper == null ? "" : GameSparksContents.Instance.friends.me.Find(helper.player_id)?.info.name ?? helper.name;
    }

    static Texture? PhotoOf(USER.Info? helper) =>
        helper == null ? ProfileManager.Instance.@default
        : IsRichFriend(helper) ? TownRichFriend.First!.profile : UserHelper.GetPhoto(helper);

    public static void Shake(SceneObject thing)
    {
        thing.CompleteTweens();
        var rest = thing.Position;
        thing.Position = rest with { X = rest.X - ShakeReach };
        thing.MoveLocalTo(rest, ShakeSeconds, Axes.X).Eased(TownGlobalSetting.Instance.curve.zigzag);
    }

    /// <summary>The part of a cell that moves, since the cell itself is held in place by its row.</summary>
    public static SceneObject Crate(SceneObject cell) => cell.Find("recipe")!;
}
