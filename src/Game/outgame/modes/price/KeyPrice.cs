using Engine;
using OutGame.Backend;
using static EventAttemptPendingStore;
using static EventModeData;

/// <summary>
/// The price of a mode for keys. The server takes it, and gives it back if the run is lost. Both read it in
/// `modeEntries` of content/economy/economy.json, and in <see cref="ModeEntry"/> what several times the reward cost.
/// </summary>
sealed class KeyPrice(ModeEntryWish wish) : EntryPrice
{
    public override int Keys =>
        wish.IsFree ? 0 : Math.Max(0, wish.Entry.keyCost) * TimesThePrice(wish.Mode, wish.Multiplier);

    public override string? Shortage =>
        MissingMembership(wish.Multiplier) switch
        {
            null => KeyOf(wish.Entry.costType) is { } key ? new Price(key, Keys).Shortage : null,
            // These come first, since more keys wouldn't help.
            Membership.AdRemoval => "UI_AdRemovalRequired",
            _ => "UI_ReqMembership_Info",
        };

    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    /// <summary>How many times the plain price so many times the reward cost today.</summary>
    public static int TimesThePrice(GameModeType mode, int multiplier) =>
        ModeEntry.TimesThePrice(multiplier, FreeEntriesUsed(mode) > 0);

    /// <summary>What the player lacks for so many times the reward; null for nothing.</summary>
    public static string? MissingMembership(int multiplier) =>
        ModeEntry.MembershipsFor(multiplier).FirstOrDefault(static needed => !ShopManager.Instance.Members.Has(needed));

    /// <summary>How often the player has entered for an advertisement today; 0 for a mode without keys.</summary>
    public static int FreeEntriesUsed(GameModeType mode) =>
        SpecialMode.Of(mode) is KeyMode ? Purse.GetEventModeAdEntryCountForKeyType(GetFirebaseKeyTypeForMode(mode)) : 0;

    internal override async Task<(ModeFee? Fee, string? Refusal)> Pay()
    {
        PendingEventAttempt attempt = GetOrCreateV2BeginIntent(
            $"{wish.Mode}",
            wish.Level,
            wish.Multiplier,
            GetFirebaseKeyTypeForMode(wish.Mode),
            Keys,
            wish.IsFree
        );
        ReadTicket asked = RewardSettlement.CaptureReadTicket();
        V2BeginAttemptResult result = await TryBeginV2Async(attempt);
        // The answer has the balances even when it is a refusal.
        if (result.response is { } told)
        {
            if (told.keyBalances is { } keys)
                Purse.ApplyAuthoritativeEventEntryKeyBalances(keys.goldenKey, keys.dimensionKey, keys.rootKey, asked);
            Purse.ApplyAuthoritativeEventModeAdEntryCount(told.mode, told.dailyEventModeAdEntryCountAfter);
        }
        if (result is { disposition: V2BeginDisposition.Success, response: { } paid })
            return (
                new(paid.entryCostType, paid.entryCostAmount, attempt.attemptId)
                {
                    GiveBack = () => TryRefundV2Async(attempt.attemptId, EntryRefund.Failure),
                },
                ""
            );
        Log.Warning(
            $"[EventModeConfirmPopup][EntryRefundV2] begin blocked mode={wish.Mode} dailyAd={wish.IsFree} "
                + $"attempt={attempt.attemptId} disposition={result.disposition} error={result.error}"
        );
        return (null, result.IsUnanswered ? null : result.error ?? "");
    }
}
