using System.Globalization;
using System.Text.RegularExpressions;

/// <summary>A reward of any item, as the server names it: "common_reward_v2|character|2044|fragmentChatri||".</summary>
/// <param name="StorageKey">The name under which the account keeps it.</param>
public readonly partial record struct CommonRewardDescriptor(
    CommonRewardStorageRoute Route,
    int ItemId,
    string StorageKey
)
{
    const string Prefix = "common_reward_v2",
        Fragment = "fragment";

    /// <summary>Plain items are kept under this prefix and their number.</summary>
    public const string ItemPrefix = "common_item_";

    /// <summary>Null for satiety, which is no item.</summary>
    public ItemPlace? Place =>
        Route switch
        {
            CommonRewardStorageRoute.Wallet => ItemPlace.Wallet,
            CommonRewardStorageRoute.WalletKey => ItemPlace.Keys,
            CommonRewardStorageRoute.Persistent => ItemPlace.Collection,
            CommonRewardStorageRoute.Character => ItemPlace.Heroes,
            CommonRewardStorageRoute.Inventory => ItemPlace.Bag,
            _ => null,
        };

    public static bool TryParse(string raw, out CommonRewardDescriptor descriptor)
    {
        descriptor = default;
        if (raw.Trim().Split('|') is not [Prefix, var route, var item, var storage, "", ""])
            return false;
        if (
            !Enum.TryParse(route, ignoreCase: true, out CommonRewardStorageRoute kind)
            || !int.TryParse(item, NumberStyles.Integer, CultureInfo.InvariantCulture, out int id)
            || id < 1
        )
            return false;
        string key = storage.Trim();
        bool fits = kind switch
        {
            CommonRewardStorageRoute.Inventory => key == ItemPrefix + id.ToString(CultureInfo.InvariantCulture),
            CommonRewardStorageRoute.Character => key.StartsWith(Fragment, StringComparison.Ordinal),
            CommonRewardStorageRoute.WalletSatiety => key == "satiety",
            _ => true,
        };
        if (!fits || !SafeName().IsMatch(key))
            return false;
        descriptor = new(kind, id, key);
        return true;
    }

    /// <summary>The id becomes the name of a field on the server, and some names mean something there.</summary>
    [GeneratedRegex(@"\A(?!(?i:prototype|constructor)\z)[A-Za-z][A-Za-z0-9_]{0,63}\z")]
    private static partial Regex SafeName();
}

public enum CommonRewardStorageRoute
{
    Inventory = 0,
    Wallet = 1,
    WalletKey = 2,
    WalletSatiety = 3,
    Persistent = 4,
    Character = 5,
}
