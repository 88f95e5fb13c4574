using OutGame.Backend;

/// <content>Names that others use, and the game itself doesn't.</content>
public sealed partial class BorderBlockadeService
{
    /// <summary>
    /// The game lays the board of a fight that was paid. Others may lay one before, and the next fight takes it over.
    /// </summary>
    List<BorderBlockadeRaidBlessPlacement> _lastLaid = [];

    public IReadOnlyList<BorderBlockadeRaidBlessPlacement> PeekPendingRaidBlessPlacements() => _lastLaid;

    /// <summary>Does nothing: a run that begins leaves the coins of the border in the bag.</summary>
    public static void NotifyRuntimeItemStacksCleared() { }

    /// <summary>Replaces the seasons of the content.</summary>
    public void SetRegistry(BorderBlockadeSeasonRegistry registry) => _registry = registry;

    /// <summary>Lets the next read ask the server anew. Until then the old answer can still be seen.</summary>
    /// <param name="invalidateCurrentInFlight">
    /// Changes nothing: an answer that is on its way may be too old already.
    /// </param>
    public void ExpireOverviewForRefresh(bool invalidateCurrentInFlight) => Overview.Expire();

    public void SetLocalTestingSeason(BorderBlockadeSeasonStatus season) => _localTestingSeason = season;

    public void ClearLocalTestingSeason() => _localTestingSeason = null;

    public string? GetRankingResultState() => Overview.Peek(allowStale: true)?.rankingResultState;

    /// <summary>Takes over a number of coins that the server has just told.</summary>
    /// <param name="currencyAccountId">
    /// The account of a season that keeps its coins apart. Left out if they lie in the player's bag.
    /// </param>
    public void ApplyConfirmedRewardBalance(string rewardItemId, int confirmedBalance, string? currencyAccountId = null)
    {
        RaidCoins.Take(rewardItemId, currencyAccountId, confirmedBalance, RewardSettlement.CaptureReadTicket());
        if (
            Overview.Peek(allowStale: true)?.seasons.Find(one => one.currencyAccountId == currencyAccountId) is
            { } apart
        )
            Overview.Change(apart.eventId, season => season.rewardBalance = Math.Max(0, confirmedBalance));
    }

    /// <summary>Pays for a fight and prepares it. If it is refused, <c>error</c> of the answer says why.</summary>
    /// <param name="practice">Whether the fight costs nothing and isn't reported to the server.</param>
    public Task<BorderBlockadeBeginRunResponse> PrepareRunAsync(
        string eventId,
        BorderBlockadeDifficulty difficulty,
        IReadOnlyList<PlayerType> party,
        bool practice,
        CancellationToken ct = default
    ) => Runs.Prepare(eventId, difficulty, party, practice, ct);

    public void RecordPendingRunBossDamage(long bossMaxHp, long cumulativeDamage) =>
        PendingRun?.Strike(bossMaxHp, cumulativeDamage);

    /// <summary>Hands the fight over to the caller, and forgets it here.</summary>
    public PendingRunContext? ConsumePendingRun()
    {
        PendingRunContext? run = PendingRun;
        PendingRun = null;
        return run;
    }

    /// <summary>Takes over the server's answer to a result, which may be that of an earlier fight.</summary>
    public BorderBlockadeSubmitRunResponse? CompleteSubmittedRun(
        BorderBlockadeSubmitRunResponse response,
        int accountGeneration,
        string accountUid
    ) =>
        Runs.Complete(
            response,
            RewardSettlement.CaptureReadTicket() with
            {
                AccountGeneration = accountGeneration,
                Uid = accountUid,
            }
        );
}
