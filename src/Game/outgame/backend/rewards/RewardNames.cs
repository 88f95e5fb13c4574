namespace OutGame.Backend;

/// <summary>What the names of rewards mean that the server has paid. Only what lies where the answer says is known: a wrong guess would overwrite a true count.</summary>
static class RewardNames
{
    /// <summary>Null for what is no currency.</summary>
    public static string? CurrencyOf(string? reward) => Find(reward, CommonRewardStorageRoute.Wallet, ItemPlace.Wallet)?.Name;

    /// <summary>They are written like a currency, and only the pass knows how many there are.</summary>
    public static bool IsPassPoint(string? reward) => AccountItems.ItemOf(reward) == ItemIDType.PassExp;

    /// <summary>As the save and the server name it; null for what is no key.</summary>
    public static string? KeyOf(string? reward) => Find(reward, CommonRewardStorageRoute.WalletKey, ItemPlace.Keys)?.Name;

    /// <summary>As above; null for what isn't collected. Here each has one spelling.</summary>
    public static string? CollectedOf(string? reward) => Find(reward, CommonRewardStorageRoute.Persistent, ItemPlace.Collection)?.Name is { } field && field == Unwrap(reward, CommonRewardStorageRoute.Persistent) ? field : null;

    /// <summary>Null for what is no fragment of a hero. Those who came later are named only by common rewards.</summary>
    public static ItemIDType? FragmentOf(string? reward) =>
        Find(reward, CommonRewardStorageRoute.Character, ItemPlace.Heroes) is { } known && (CommonRewardDescriptor.TryParse(reward, out _) || !CommonRewardDescriptor.TryParse(known.Name, out _)) ? known.Item : null;

    /// <summary>Null for what doesn't lie in the account's bag. Chocolates that must be eaten in time are counted by their batches.</summary>
    public static ItemIDType? BagItemOf(string? reward) => Unwrap(reward, CommonRewardStorageRoute.Inventory) is { } name && AccountItems.ItemOf(name) is { } item && item != ItemIDType.TimedChocolate ? item : null;

    static AccountItem? Find(string? reward, CommonRewardStorageRoute route, ItemPlace place) => AccountItems.Find(Unwrap(reward, route)) is { } known && known.Place == place ? known : null;

    /// <summary>The name under which it is kept there; null for a common reward that is kept elsewhere.</summary>
    static string? Unwrap(string? reward, CommonRewardStorageRoute route) =>
        !CommonRewardDescriptor.TryParse(reward, out CommonRewardDescriptor common) ? reward?.Trim() : common.Route == route ? common.StorageKey : null;
}
