using Engine;

/// <summary>
/// Names that others use for what several times the reward of a mode cost. <see cref="KeyPrice"/> knows it.
/// </summary>
public static class SpecialDungeonEntryMultiplier
{
    public const int MinRewardMultiplier = 1;
    public const int MaxRewardMultiplier = ModeEntry.HighestMultiplier;
    public const int X4KeyCostBeforeDailyAdSlot = ModeEntry.KeysBeforeAdvertisement;
    public const int X4KeyCostAfterDailyAdSlot = ModeEntry.KeysAfterAdvertisement;

    public static bool SupportsX4AdSlotPricing(GameModeType mode) => SpecialMode.Of(mode) is KeyMode;

    public static bool HasDailyAdSlotConsumedForMode(GameModeType mode) => KeyPrice.FreeEntriesUsed(mode) > 0;

    public static int GetKeyCostForRewardMultiplier(int rewardMultiplier, GameModeType mode) =>
        KeyPrice.TimesThePrice(mode, rewardMultiplier);

    public static bool HasBoostMembership() => ShopManager.Instance.IsGoldenGoblinActive;

    public static bool HasAdRemovalMembership() => ShopManager.Instance.IsAdRemovalActive;

    public static bool IsMembershipSatisfied(int rewardMultiplier) =>
        rewardMultiplier <= MaxRewardMultiplier && KeyPrice.MissingMembership(rewardMultiplier) is null;

    public static bool CanEnterWithMultiplier(
        int rewardMultiplier,
        int keyBalance,
        GameModeType mode,
        int keyCostPerUnit
    ) =>
        IsMembershipSatisfied(rewardMultiplier)
        && keyBalance >= (long)GetKeyCostForRewardMultiplier(rewardMultiplier, mode) * Math.Max(1, keyCostPerUnit);

    /// <summary>
    /// Four times the rewards cost one key less as long as today's entry for an advertisement is unused. Winning such a
    /// run uses it up.
    /// </summary>
    public static bool ShouldConsumeDailyAdSlotOnEventClear(EventAttemptPendingStore.PendingEventAttempt? attempt) =>
        attempt is { rewardMultiplier: MaxRewardMultiplier, entryCostAmount: X4KeyCostBeforeDailyAdSlot }
        && Enum.TryParse(attempt.mode, out GameModeType mode)
        && SupportsX4AdSlotPricing(mode)
        && !HasDailyAdSlotConsumedForMode(mode);

    /// <summary>Writes into the log what four times the rewards cost today, and why.</summary>
    public static void LogDailyAdSlotState(GameModeType mode)
    {
        if (SupportsX4AdSlotPricing(mode))
            Log.Info(
                $"[SpecialDungeon][X4] mode={mode} keyType={EventModeData.GetFirebaseKeyTypeForMode(mode)} "
                    + $"todayAdCount={KeyPrice.FreeEntriesUsed(mode)} "
                    + $"x4KeyCost={GetKeyCostForRewardMultiplier(MaxRewardMultiplier, mode)} "
                    + $"slotConsumed={HasDailyAdSlotConsumedForMode(mode)}"
            );
    }

    public static void LogDailyAdSlotStateForAllSupportedModes()
    {
        foreach (KeyMode mode in SpecialMode.All.OfType<KeyMode>())
            LogDailyAdSlotState(mode.Type);
    }
}
