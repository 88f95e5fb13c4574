using Engine;
using OutGame.Backend;
using static EventModeData;

/// <summary>
/// Sweeping: a level of a special dungeon that was won before gives its reward without a run, for a ticket and the
/// usual keys.
/// </summary>
public static class ModeSweep
{
    /// <param name="isUnheard">See <see cref="IsUnheard"/>.</param>
    public static bool CanTake(GameModeType mode, int level, bool isUnheard = false)
    {
        if (SpecialMode.Of(mode) is not KeyMode swept || swept.HighestWon < level)
            return false;
        return (swept.OffersLevels || level == swept.OpenLevel)
            && (isUnheard || GetEntryPhaseForMode(mode) == SpecialDungeonEntryPhase.KeyEntry)
            && StageManager.Instance.GetEventModeClearRewards(mode, level).Count > 0;
    }

    /// <summary>
    /// Whether this was swept, and no answer has said what it brought. It may have cost the last key, so the next try
    /// needs none.
    /// </summary>
    public static bool IsUnheard(GameModeType mode, int level, int multiplier) =>
        Game.Own<Payments>().IsUnheard(WishOf(mode, level, multiplier));

    public static void Ask(ModeEntryWish wish) =>
        SweepPopup.Ask(WishOf(wish.Mode, wish.Level, wish.Multiplier), () => Problem(wish), () => Take(wish));

    /// <summary>Takes over what the server has paid. The caller shows it.</summary>
    /// <exception cref="ArgumentOutOfRangeException">The mode costs no keys, or has no such level.</exception>
    public static async Task<ServerAnswer<EventSweepResponse>> Request(
        GameModeType mode,
        int level,
        int rewardMultiplier,
        CancellationToken ct
    )
    {
        if (SpecialMode.Of(mode) is not KeyMode)
            throw new ArgumentOutOfRangeException(nameof(mode));
        ArgumentOutOfRangeException.ThrowIfLessThan(level, 1);
        var request = new EventSweepRequest
        {
            mode = $"{mode}",
            level = level,
            rewardMultiplier = Math.Clamp(rewardMultiplier, 1, ModeEntry.HighestMultiplier),
            appVersion = Application.Version,
            clearOrphanedActiveRun = OrphanedRun.MayEnd,
        };
        ServerAnswer<EventSweepResponse> said = await BackendClient.Pay(
            request,
            (wish, _) => BackendClients.Campaign.SweepEventAsync(wish, ct),
            wish: WishOf(mode, level, request.rewardMultiplier),
            newKey: $"eventSweep:{Guid.NewGuid():N}"
        );
        if (said.Granted is not { } answer)
            return said;
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.ApplyAuthoritativeEventEntryKeyBalances(
            answer.goldenKey,
            answer.dimensionKey,
            answer.rootKey,
            said.Asked
        );
        purse.ApplyAuthoritativeEventModeAdEntryCount($"{mode}", answer.dailyEventModeAdEntryCountAfter);
        IEnumerable<RewardSettlement.Entry> granted = (answer.grantedRewards ?? [])
            .Where(static reward =>
                reward is { finalCount: >= 0, channel: "wallet" or "inventory" }
                && !string.IsNullOrWhiteSpace(reward.itemId)
            )
            .Select(static reward => new RewardSettlement.Entry(
                reward.itemId,
                reward.count,
                reward.channel,
                reward.finalCount
            ));
        RewardSettlement.TakeOver(
            [
                RewardSettlement.Entry.Of(ItemIDType.AccelerationTicket, answer.accelerationTicketBalanceAfter),
                .. granted,
            ],
            said.Asked,
            answer.idempotent
        );
        return said;
    }

    /// <summary>The key of the text that says why a sweep isn't possible now; null when it is.</summary>
    static string? Problem(ModeEntryWish wish)
    {
        if (wish.Price.Shortage is { } shortage)
            return shortage;
        return GameManager.Instance.CanStartSpecialModeFromLobby(wish.Mode, out _)
            ? null
            : "UI_EventEntryTemporarilyUnavailable_Info";
    }

    static async Task Take(ModeEntryWish wish)
    {
        using var wait = new SlowWait(SlowWait.UsualSeconds);
        // Null while another entry is under way.
        ServerAnswer<EventSweepResponse>? said = await Game.Own<ModeEntryFlow>()
            .Alone(() => Request(wish.Mode, wish.Level, wish.Multiplier, CancellationToken.None));
        if (said?.Granted is not { } answer)
        {
            Refusals.Tell(said?.Refused, said is null ? Refusals.Failed : Refusals.Unanswered);
            return;
        }
        (SpecialMode.Of(wish.Mode) as KeyMode)?.Swept();
        SweepPopup.ShowGranted(answer.grantedRewards);
    }

    static string WishOf(GameModeType mode, int level, int multiplier) => $"eventSweep:{mode}:{level}:{multiplier}";
}
