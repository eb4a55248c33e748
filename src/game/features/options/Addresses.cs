using AzureClient;
using Engine;

/// <summary>
/// The ways out of the game, from the remote group "addresses". A button whose address is empty is not shown.
/// </summary>
public static class Addresses
{
    public const string Site = "site", Store = "store", Support = "support";

    public static string Get(string name) =>
        new AZRequestData(NetEventFirebaseRemoteConfig.GetValue("addresses")).GetString(name) ?? "";

    public static bool Has(string name) => Get(name) != "";

    /// <returns>Whether the system has taken it.</returns>
    public static bool Open(string name, string path = "") => Has(name) && Show(Get(name) + path, Get(name) + path);

    /// <summary>Many a desktop has no program for an address: then the player reads it, and can paste it.</summary>
    public static bool Show(string address, string readable)
    {
        if (Window.OpenAddress(address)) return true;
        Window.Clipboard = readable;
        Alerts.Show(Localization.Get("451 Notice"), Localization.Format("option.no_program", readable), null, Localization.Get("3 OK"));
        return false;
    }
}

/// <summary>A button that leads to an address, and is there only if that is set.</summary>
public class UIAddressButton : Component
{
    public string address = Addresses.Site, path = "";
    /// <summary>The popup that asks first, if there is one.</summary>
    public string invitation = "";

    protected override void Start() => Object.Active = Addresses.Has(address);

    public void OnOpenAddress()
    {
        if (invitation == "")
        {
            Addresses.Open(address, path);
            return;
        }
        var asking = UIPopupRoot.Activate<TOWN.UIPopupSurvey>(invitation)!;
        asking.onOk = () => Addresses.Open(address, path);
        asking.Open();
    }
}
