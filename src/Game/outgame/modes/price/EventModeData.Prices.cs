/// <summary>
/// What it costs to enter a mode, and whether that is possible today. <see cref="EntryPrice"/> says how it is paid.
/// </summary>
public static partial class EventModeData
{
    public enum ResourceCostType
    {
        None = 0,
        SatietyOnly = 1,
        DimensionKeyOnly = 2,
        GoldenKeyOrSatiety = 3,
        GoldenKeyOnly = 4,
        RootKeyOnly = 5,
    }

    public enum SpecialDungeonEntryPhase
    {
        KeyEntry = 0,

        /// <summary>The keys are spent, and today's entry for an advertisement is left.</summary>
        AdEntry = 1,
        Exhausted = 2,
    }

    public readonly record struct ModeCost(ResourceCostType costType, int keyCost, int satietyCost)
    {
        public bool HasCost => costType != ResourceCostType.None;
    }

    public static ModeCost GetCostForMode(GameModeType mode) =>
        EntryOf(mode) is not { } entry ? default : new(CostIn(entry.key), entry.keys, satietyCost: 0);

    /// <summary>Null for a cost that isn't paid with keys.</summary>
    public static ItemIDType? KeyOf(ResourceCostType costType) =>
        costType switch
        {
            ResourceCostType.DimensionKeyOnly => ItemIDType.DimensionKey,
            ResourceCostType.RootKeyOnly => ItemIDType.RootKey,
            ResourceCostType.GoldenKeyOrSatiety or ResourceCostType.GoldenKeyOnly => ItemIDType.GoldenKey,
            _ => null,
        };

    /// <summary>
    /// The server's name for the keys of a mode; empty for a mode without keys. The challenge is free, and yet it has
    /// the name of the dimension keys.
    /// </summary>
    public static string GetFirebaseKeyTypeForMode(GameModeType mode) =>
        LineOf(mode == GameModeType.Classic ? ResourceCostType.DimensionKeyOnly : GetCostForMode(mode).costType)?.Name
        ?? "";

    public static string GetCanonicalEntryKeyTypeForMode(GameModeType mode) =>
        KeyOf(GetCostForMode(mode).costType) is { } key ? AccountItems.Underlined(key) : "";

    public static int GetKeyBalanceForCostType(ResourceCostType costType) =>
        LineOf(costType) is { Count: { } count } ? count(SaveLoadDataManager.Instance.Server) : 0;

    /// <summary>How many keys the player has for a mode; 0 for one without keys.</summary>
    internal static int KeysFor(GameModeType mode) => GetKeyBalanceForCostType(GetCostForMode(mode).costType);

    public static SpecialDungeonEntryPhase GetEntryPhaseForMode(GameModeType mode)
    {
        ModeCost cost = GetCostForMode(mode);
        if (!cost.HasCost || KeysFor(mode) >= cost.keyCost)
            return SpecialDungeonEntryPhase.KeyEntry;
        return
            EntryOf(mode) is { hasAdvertisement: true }
            && UserCurrencyManager.Instance.CanUseEventModeAdEntryForMode(mode)
            ? SpecialDungeonEntryPhase.AdEntry
            : SpecialDungeonEntryPhase.Exhausted;
    }

    /// <summary>Members enter without the advertisement.</summary>
    public static bool IsAdRemovalFreeEntryPhase(GameModeType mode) =>
        GetEntryPhaseForMode(mode) == SpecialDungeonEntryPhase.AdEntry && ShopManager.Instance.IsAdRemovalActive;

    public static bool IsZeroKeyAdOnlyEntryPhase(GameModeType mode) =>
        GetEntryPhaseForMode(mode) == SpecialDungeonEntryPhase.AdEntry && !IsAdRemovalFreeEntryPhase(mode);

    public static bool HasRemainingEntryForMode(GameModeType mode) =>
        GetEntryPhaseForMode(mode) != SpecialDungeonEntryPhase.Exhausted;

    /// <summary>What the server takes for the mode; null for a free one.</summary>
    static ModeEntry? EntryOf(GameModeType mode) => Rules.modeEntries.Find(entry => entry.mode == mode);

    static ResourceCostType CostIn(string key)
    {
        ItemIDType? item = AccountItems.Find(key)?.Item;
        foreach (ResourceCostType cost in Enum.GetValues<ResourceCostType>())
            if (cost != ResourceCostType.GoldenKeyOrSatiety && KeyOf(cost) is { } own && own == item)
                return cost;
        throw new InvalidOperationException($"no {nameof(ResourceCostType)} stands for {key}");
    }

    static AccountItem? LineOf(ResourceCostType costType) => KeyOf(costType) is { } key ? AccountItems.Of(key) : null;
}
