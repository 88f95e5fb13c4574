using static EventModeData;

/// <summary>
/// The entry that the player has confirmed. Exactly this is paid and played, even if the popup shows something else by
/// then.
/// </summary>
/// <param name="Multiplier">How many times the reward.</param>
/// <param name="IsFree">Today's free entry is used in place of a key.</param>
public sealed record ModeEntryWish(ModeBannerEntry Entry, int Level, int Multiplier, bool IsFree)
{
    public GameModeType Mode => Entry.mode;

    public int Keys => IsFree ? 0 : KeysFor(Entry, Multiplier);

    /// <summary>The server charges the entry, and refunds it if the run is lost.</summary>
    public bool IsPaidByServer => SpecialMode.Of(Mode) is KeyMode && (IsFree || Keys > 0);

    /// <summary>The multiplier matters only for modes that can be entered for several times their rewards.</summary>
    public static int KeysFor(ModeBannerEntry entry, int multiplier) =>
        Math.Max(0, entry.keyCost)
        * (
            SpecialDungeonEntryMultiplier.SupportsX4AdSlotPricing(entry.mode)
                ? SpecialDungeonEntryMultiplier.GetKeyCostForRewardMultiplier(multiplier, entry.mode)
                : 1
        );

    /// <summary>The key of the text that says what the player lacks for the entry. Null if he can pay.</summary>
    public static string? ShortageFor(ModeBannerEntry entry, int keys)
    {
        if (IsPaidWithSatiety(entry.costType))
            return SatietyPurse.ShortageFor(entry.satietyCost);
        return KeyOf(entry.costType) is { } key ? new Price(key, keys).Shortage : null;
    }

    public static bool IsPaidWithSatiety(ResourceCostType cost) =>
        cost == ResourceCostType.SatietyOnly
        || (cost == ResourceCostType.GoldenKeyOrSatiety && UserCurrencyManager.Instance.GoldenKey < 1);
}
