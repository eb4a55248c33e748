using Engine;

/// <summary>Asks for a price, in red when it is too much. OK sends a message if the player can pay.</summary>
public class UIPopupPayment : UIPopup
{
    SceneObject? receive;
    string method = "";
    bool enough;

    public void Coin(string tittle, int price, int coin, SceneObject? obj, string func) =>
        Set(tittle, price, coin, obj, func, "image_coin", "[ffde26]");

    public void Cash(string tittle, int price, int cash, SceneObject? obj, string func) =>
        Set(tittle, price, cash, obj, func, "image_cash", "[5df5ff]");

    public void Token(string tittle, int price, int token, SceneObject? obj, string func) =>
        Set(tittle, price, token, obj, func, "icon_challenge_coin", "[62ff24]");

    public void Abyss(string tittle, int price, int token, SceneObject? obj, string func) =>
        Set(tittle, price, token, obj, func, "icon_abyss_coin", "[62ff24]");

    public void Set(string tittle, int price, int coin, SceneObject? obj, string func, string icon, string color)
    {
        Object.Active = true;
        enough = coin >= price;
        receive = obj;
        method = func;
        Widgets.SetText("txt_tittle", tittle).SetAtlasImage("img_coin", icon)
            .SetText("txt_coin", $"{(enough ? color : "[ff0000]")}{Math.Max(0, price):N0}");
    }

    public void OnOk()
    {
        Close();
        if (enough && receive != null) receive.Send(method);
    }

    public override void Close() => End(false);
}
