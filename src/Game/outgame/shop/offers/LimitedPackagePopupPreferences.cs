/*
 * Keeps, under one key per account and package, the day on which the player silenced an offer.
 * Nothing here deletes a key: the choice lapses once the caller passes another day, so all callers
 * must write days alike.
 */
using Engine;

namespace OutGame.IAP;

/// <summary>Packages that a player doesn't want to see again today, for each account of this device.</summary>
public static class LimitedPackagePopupPreferences
{
    public static bool IsSuppressedToday(string uid, string packageId, string today) =>
        today.Length > 0 && Key(uid, packageId) is { } key && Game.Of<KeyValueStore>().GetText(key) == today;

    /// <summary>
    /// False means that nothing was stored, because the day is empty or an id is blank.
    /// </summary>
    public static bool SuppressForToday(string uid, string packageId, string today)
    {
        if (today.Length == 0 || Key(uid, packageId) is not { } key)
            return false;
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetText(key, today);
        store.Flush();
        return true;
    }

    /// <summary>Older saves kept these choices themselves. One that was made since then counts more.</summary>
    public static void MigrateLegacy(LocalData local, string today)
    {
        if (local.limitedPackageAutoPopupSuppressToday.Count == 0)
            return;
        KeyValueStore store = Game.Of<KeyValueStore>();
        // The old list stays as it is, so a later call meets the same choices and skips those
        // whose key exists.
        foreach (LimitedPackageAutoPopupSuppressSave choice in local.limitedPackageAutoPopupSuppressToday)
            if (
                choice.suppressDate == today
                && Key(local.lastKnownFirebaseUid, choice.packageId) is { } key
                && !store.Has(key)
            )
                store.SetText(key, today);
        store.Flush();
    }

    /// <summary>
    /// Escaping keeps the colon a clear border: "a:b" with "c" ends in "a%3Ab:c", but "a" with
    /// "b:c" in "a:b%3Ac".
    /// </summary>
    static string? Key(string uid, string packageId) =>
        string.IsNullOrWhiteSpace(uid) || string.IsNullOrWhiteSpace(packageId)
            ? null
            : $"LimitedPackage.SuppressToday.{Uri.EscapeDataString(uid)}:{Uri.EscapeDataString(packageId)}";
}
