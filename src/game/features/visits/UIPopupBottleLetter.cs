using Engine;
using USER;

namespace TOWN;

/// <summary>The hearts that friends have sent, as letters in a bottle.</summary>
public class UIPopupBottleLetter : UIPopupOfSelection
{
    const int HeartLimit = 1000, HeartsMenu = 5;
    const string ShopKey = "town_shop_main";

    /// <summary>Unrolls the letter.</summary>
    public Tween anim = null!;

    /// <summary>
    /// The letters as they were at the opening: they can be read again after the hearts are collected.
    /// </summary>
    List<GameSparksSocial.HEART_DATA> letters = [];
    int current;

    static GameSparksSocial Social => GameSparksContents.Instance.social;

    public void Open()
    {
        letters = Social.Waiting;
        Widgets.SetButtonEnable("btn_collect", letters.Count > 0).SetActive("img_hearts", true)
            .SetActive("wdg_letter", letters.Count > 0).SetActive("txt_none", letters.Count == 0)
            .SetText("txt_amount", Figures.Count(letters.Count))
            .SetActive("btn_shop", UIPopupRoot.Instance.Find(ShopKey) != null);
        if (letters.Count > 0) Show(0);
        Begin();
    }

    void Show(int index)
    {
        current = index;
        Widgets.SetText("txt_name", OtherPlayer.NameOf(letters[index].name))
            .SetText("txt_desc", GameDatabase.Instance.bottle_letters.GetRandom()?.script);
        anim.PlayFromStart();
    }

    public void OnChangeMail()
    {
        if (letters.Count == 1) UIToast.Message(Localization.Get("bottle.only_one"));
        else if (letters.Count > 1 && !anim.Playing) Show((current + 1) % letters.Count);
    }

    public void OnCollect()
    {
        string? refusal = Social.state != GameSparksSocial.STATE.SUCCESS ? "845 Please try again shortly."
            : Social.Waiting.Count == 0 ? "486 Not enough hearts."
            : Social.Waiting.Sum(letter => letter.count) + User.me.info.Heart >= HeartLimit ? "854 Your hearts are full."
            : null;
        if (refusal != null) UIToast.Message(Localization.Get(refusal));
        else Social.HEART_COLLECT(OnCollected);
    }

    void OnCollected() => Widgets.SetActive("img_hearts", false).SetButtonEnable("btn_collect", false);

    public void OnGoShop()
    {
        if (UIPopupRoot.Instance.Find(ShopKey) == null) return;
        UIPopupRoot.Instance.Open(ShopKey)!.Send("SelectMenu", HeartsMenu);
        OnClose();
    }
}
