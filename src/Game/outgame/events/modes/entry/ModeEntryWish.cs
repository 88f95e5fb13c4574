using static EventModeData;

/// <summary>
/// What a player wants to enter, as it was when he pressed. Whatever his screen shows later, this is paid and played.
/// </summary>
/// <param name="Multiplier">How many times the reward.</param>
/// <param name="IsFree">Today's free entry, in place of a key.</param>
public sealed record ModeEntryWish(ModeBannerEntry Entry, int Level, int Multiplier, bool IsFree)
{
    public GameModeType Mode => Entry.mode;

    public int Keys => IsFree ? 0 : KeysFor(Entry, Multiplier);

    /// <summary>The server is paid, and gives back.</summary>
    public bool IsPaidByServer => Mode is GameModeType.GoldenGhoul or GameModeType.Stardust && (IsFree || Keys > 0);

    /// <summary>
    /// Stakes are for modes that can be entered for several times their rewards. All others cost what they cost.
    /// </summary>
    public static int KeysFor(ModeBannerEntry entry, int multiplier) =>
        Math.Max(0, entry.keyCost)
        * (
            SpecialDungeonEntryMultiplier.SupportsX4AdSlotPricing(entry.mode)
                ? SpecialDungeonEntryMultiplier.GetKeyCostForRewardMultiplier(multiplier, entry.mode)
                : 1
        );

    /// <summary>There is enough of what it costs.</summary>
    public static bool CanPay(ModeBannerEntry entry, int keys)
    {
        if (entry.costType == ResourceCostType.None)
            return true;
        return IsPaidWithSatiety(entry.costType)
            ? UserCurrencyManager.Instance.Satiety >= Math.Max(0, entry.satietyCost)
            : GetKeyBalanceForCostType(entry.costType) >= keys;
    }

    public static bool IsPaidWithSatiety(ResourceCostType cost) =>
        cost == ResourceCostType.SatietyOnly
        || cost == ResourceCostType.GoldenKeyOrSatiety && UserCurrencyManager.Instance.GoldenKey < 1;
}
