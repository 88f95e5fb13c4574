namespace OutGame.Backend;

/// <summary>What the names of rewards mean that the server has paid. It is stricter than <see cref="ItemNames"/>: a wrong guess would overwrite a true count.</summary>
static class RewardNames
{
    /// <summary>Null for what is no currency.</summary>
    public static string? CurrencyOf(string? reward) => Unwrap(reward, CommonRewardStorageRoute.Wallet) is not { } name ? null : ItemNames.Plain(name) switch
    {
        "stargem" or "shinecrystal" or "shinecrystals" or "2007" => "StarGem",
        "crystalstone" or "crystalstones" or "2005" => "CrystalStone",
        "phantasmstone" or "4007" => "PhantasmStone",
        "grindstone" or "4006" => "Grindstone",
        "starseed" or "4004" => "StarSeed",
        _ => null,
    };

    /// <summary>They are written like a currency, and only the pass knows how many there are.</summary>
    public static bool IsPassPoint(string? reward) => ItemNames.Plain(reward ?? "") is "passexp" or "4001";

    /// <summary>As the save and the server name it; null for what is no key.</summary>
    public static string? KeyOf(string? reward) => Unwrap(reward, CommonRewardStorageRoute.WalletKey) is not { } name ? null : ItemNames.Plain(name) switch
    {
        "goldenkey" or "goldkey" or "4002" => "goldenKey",
        "dimensionkey" or "4003" => "dimensionKey",
        "rootkey" or "4005" => "rootKey",
        _ => null,
    };

    /// <summary>As above; null for what isn't collected. Here each has one spelling.</summary>
    public static string? CollectedOf(string? reward) =>
        Unwrap(reward, CommonRewardStorageRoute.Persistent) is { } field && ItemNames.Find(field) is { } item && CollectedGoods.FieldOf(item) == field ? field : null;

    /// <summary>Null for what is no fragment of a hero.</summary>
    public static ItemIDType? FragmentOf(string? reward)
    {
        if (CommonRewardDescriptor.TryParse(reward, out CommonRewardDescriptor common)) return common.Route == CommonRewardStorageRoute.Character ? (ItemIDType)common.ItemId : null;
        return ItemNames.Find(ItemNames.Plain(reward ?? "")) is { } item && IsOfFirstHeroes(item) ? item : null;
    }

    /// <summary>Null for what doesn't lie in the account's bag. Chocolates that must be eaten in time are counted by their batches.</summary>
    public static ItemIDType? BagItemOf(string? reward) =>
        Unwrap(reward, CommonRewardStorageRoute.Inventory) is { } name && ItemNames.Plain(name) != "timedchocolate" ? ItemNames.Find(name) : null;

    /// <summary>The others came later, and are named only by common rewards.</summary>
    public static bool IsOfFirstHeroes(ItemIDType item) => item is >= ItemIDType.FragmentBronik and <= ItemIDType.FragmentSilvia or ItemIDType.FragmentShinobi or ItemIDType.FragmentShaman;

    /// <summary>The name under which it is kept there; null for a common reward that is kept elsewhere.</summary>
    static string? Unwrap(string? reward, CommonRewardStorageRoute route) =>
        !CommonRewardDescriptor.TryParse(reward, out CommonRewardDescriptor common) ? reward?.Trim() : common.Route == route ? common.StorageKey : null;
}
