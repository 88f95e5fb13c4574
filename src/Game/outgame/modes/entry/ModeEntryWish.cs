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

    /// <summary>Modes that cost keys can be entered for several times their rewards.</summary>
    public int Keys =>
        IsFree ? 0
        : SpecialMode.Of(Mode) is not KeyMode ? Math.Max(0, Entry.keyCost)
        : Math.Max(0, Entry.keyCost) * SpecialDungeonEntryMultiplier.GetKeyCostForRewardMultiplier(Multiplier, Mode);

    /// <summary>The server charges the entry, and refunds it if the run is lost.</summary>
    public bool IsPaidByServer => SpecialMode.Of(Mode) is KeyMode && (IsFree || Keys > 0);

    public bool IsPaidWithSatiety =>
        Entry.costType == ResourceCostType.SatietyOnly
        || (Entry.costType == ResourceCostType.GoldenKeyOrSatiety && UserCurrencyManager.Instance.GoldenKey < 1);

    /// <summary>The key of the text that says what the player lacks for the entry. Null if he can pay.</summary>
    public string? Shortage
    {
        get
        {
            // Named first, since keys wouldn't help.
            if (IsPaidByServer && !SpecialDungeonEntryMultiplier.IsMembershipSatisfied(Multiplier))
                return SpecialDungeonEntryMultiplier.HasBoostMembership()
                    ? "UI_AdRemovalRequired"
                    : "UI_ReqMembership_Info";
            if (IsPaidWithSatiety)
                return SatietyPurse.ShortageFor(Entry.satietyCost);
            return KeyOf(Entry.costType) is { } key ? new Price(key, Keys).Shortage : null;
        }
    }
}
