using Engine;

namespace OutGame.Auth;

/// <summary>
/// Notes that a login was linked to the account that plays here. So the save of this device is its newest, and the next
/// start keeps it, whatever the server has.
/// </summary>
static class LinkedSave
{
    const string LinkKey = "acct_restart_link_boot_skip_cloud",
        LinkedKey = "acct_restart_link_boot_uid";

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    public static void KeepOf(string uid)
    {
        Store.SetInt(LinkKey, 1);
        Store.SetText(LinkedKey, uid);
        Store.Flush();
    }

    public static bool IsKeptOf(string? uid) =>
        Store.Has(LinkKey) && (Store.GetText(LinkedKey) is "" || Store.GetText(LinkedKey) == uid);

    public static void KeepNone()
    {
        Store.Delete(LinkKey);
        Store.Delete(LinkedKey);
        Store.Flush();
    }
}
