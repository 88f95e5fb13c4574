/*
 * Remembers which summon banners were acknowledged, as one list of lines in the key-value store
 * for each account. A banner is reduced to a text key, which is looked up in a set in memory;
 * acknowledging adds the key and writes the whole set back. SeenBanners reloads the set when the
 * account's storage key has changed, so the set may be used only after a call to it.
 */
using Engine;
using OutGame.Auth;

/// <summary>Which summon banners each account of this device has seen.</summary>
public partial class SaveLoadDataManager
{
    const string PickupSeenBannerIdsPrefsKey = "camp.pickupSeenBannerIds";

    readonly HashSet<string> _seenBanners = [];
    string? _seenBannersKey;

    /// <summary>Banners without an id are told apart by what they say; a blank one can't be new.</summary>
    public static string GetPickupBannerStateKey(DimensionBannerData? banner)
    {
        if (banner is null) return "";
        // Without an id, a type of "X", an end of -5 and a name of " A " give "X|0|A".
        return string.IsNullOrWhiteSpace(banner.Id) ? $"{banner.CharacterType?.Trim()}|{Math.Max(0, banner.EndUtc)}|{banner.Name?.Trim()}" : banner.Id.Trim();
    }

    public bool IsPickupBannerNew(DimensionBannerData? banner) => GetPickupBannerStateKey(banner) is { Length: > 0 } key && !SeenBanners().Contains(key);

    public bool HasPendingPickupPin(IEnumerable<DimensionBannerData>? banners) => banners?.Any(IsPickupBannerNew) == true;

    public bool AcknowledgePickupBanner(DimensionBannerData? banner)
    {
        string key = GetPickupBannerStateKey(banner);
        // Add returns false for a known key, so acknowledging a banner again writes nothing.
        if (key.Length == 0 || !SeenBanners().Add(key)) return false;
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetText(SeenBannersKey, string.Join('\n', _seenBanners));
        store.Flush();
        return true;
    }

    static string SeenBannersKey
    {
        get
        {
            AuthRuntimeContext account = AuthRuntimeContext.Instance;
            // The Firebase id wins over the legacy one. With neither, the list is kept under the
            // plain key without a suffix.
            string? id = string.IsNullOrEmpty(account.FirebaseUid) ? account.LegacyPlayerId : account.FirebaseUid;
            return string.IsNullOrEmpty(id) ? PickupSeenBannerIdsPrefsKey : $"{PickupSeenBannerIdsPrefsKey}_{id}";
        }
    }

    HashSet<string> SeenBanners()
    {
        string key = SeenBannersKey;
        if (_seenBannersKey == key) return _seenBanners;
        _seenBannersKey = key;
        _seenBanners.Clear();
        // Empty lines are dropped, so an empty text gives an empty set and not one with an empty
        // key.
        _seenBanners.UnionWith(Game.Of<KeyValueStore>().GetText(key).Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries));
        return _seenBanners;
    }
}
