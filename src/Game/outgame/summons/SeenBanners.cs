using Engine;
using OutGame.Auth;

/// <summary>Which summon banners each account of this device has seen.</summary>
public sealed class SeenBanners
{
    const string StoreKey = "camp.pickupSeenBannerIds";

    readonly HashSet<string> _seen = [];
    string? _accountKey;

    /// <summary>A banner without an id is known by its hero, end and name.</summary>
    public static string KeyOf(DimensionBannerData banner) =>
        string.IsNullOrWhiteSpace(banner.Id)
            ? $"{banner.CharacterType.Trim()}|{Math.Max(0, banner.EndUtc)}|{banner.Name.Trim()}"
            : banner.Id.Trim();

    public bool IsNew(DimensionBannerData banner) => !OfAccount().Contains(KeyOf(banner));

    /// <summary>Notes that the player has seen the banner. False when he had seen it before.</summary>
    public bool See(DimensionBannerData banner)
    {
        if (!OfAccount().Add(KeyOf(banner)))
            return false;
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetText(AccountKey, string.Join('\n', _seen));
        store.Flush();
        return true;
    }

    static string AccountKey
    {
        get
        {
            AuthRuntimeContext account = AuthRuntimeContext.Instance;
            string? id = string.IsNullOrEmpty(account.FirebaseUid) ? account.LegacyPlayerId : account.FirebaseUid;
            return string.IsNullOrEmpty(id) ? StoreKey : $"{StoreKey}_{id}";
        }
    }

    HashSet<string> OfAccount()
    {
        string key = AccountKey;
        if (_accountKey == key)
            return _seen;
        _accountKey = key;
        _seen.Clear();
        _seen.UnionWith(
            Game.Of<KeyValueStore>()
                .GetText(key)
                .Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
        );
        return _seen;
    }
}
