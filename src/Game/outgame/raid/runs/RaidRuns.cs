using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Prepares fights at the border and sends their results to the server. A result stays on the disk until the server has
/// confirmed it.
/// </summary>
sealed class RaidRuns(BorderBlockadeService raid)
{
    const double LongestWaitSeconds = 8;

    /// <summary>Pays for the fight that the player has chosen, and gives it all that its heroes bring along.</summary>
    /// <returns>If it is refused, <c>error</c> says why.</returns>
    public async Task<BorderBlockadeBeginRunResponse> Prepare(RaidWish wish)
    {
        BorderBlockadeBeginRunResponse answer = await Prepare(
            wish.Season?.eventId ?? "",
            wish.Difficulty,
            [.. wish.Party.Select(static member => member.playerType)],
            wish.IsPractice,
            CancellationToken.None
        );
        if (answer.ok)
        {
            raid.SetPendingPartyMembers(wish.Party);
            raid.RequestRaidBlessArrangeAfterDungeonEnter();
        }
        return answer;
    }

    /// <summary>The same for heroes in their first look. Nobody is asked for their board.</summary>
    public async Task<BorderBlockadeBeginRunResponse> Prepare(
        string eventId,
        BorderBlockadeDifficulty difficulty,
        IReadOnlyList<PlayerType> party,
        bool practice,
        CancellationToken ct
    )
    {
        if (party.Count is 0 or > RaidRules.PartySize)
            return Refuse(RaidRefusals.NoParty);
        if (raid.FindSeason(eventId) is not { } season)
            return Refuse(RaidRefusals.UnknownSeason);
        if (!raid.Registry.TryGet(season.clientConfigId, out BorderBlockadeSeasonConfig? config))
            return Refuse(RaidRefusals.NoSeasonFile);
        if (config.GetDifficulty(difficulty) is null)
            return Refuse(RaidRefusals.NoSuchDifficulty);
        string channel = ReleaseChannelContext.Channel;
        ReadTicket asked = RewardSettlement.CaptureReadTicket();
        BorderBlockadeBeginRunResponse answer = practice
            ? Practise(eventId, difficulty)
            : await RaidPayment.Pay(eventId, difficulty, party, ct);
        // The last keys may have been spent on another device, and the wall would go on offering them.
        if (!practice && (answer.ok || answer.error == RaidRefusals.NoKey))
            TakeKeys(answer.dimensionKey, asked);
        if (!answer.ok)
            return answer;
        if (channel != ReleaseChannelContext.Channel)
            return Refuse(RaidRefusals.ChannelChanged);
        raid.PendingRun = new()
        {
            ownerUid = AuthRuntimeContext.Uid,
            releaseChannel = channel,
            eventId = eventId,
            clientConfigId = season.clientConfigId,
            attemptId = answer.attemptId,
            config = config,
            difficulty = difficulty,
            practice = practice,
            party = [.. party],
            raidBlessPlacements = [.. raid.PeekPendingRaidBlessPlacements()],
        };
        return answer;

        static BorderBlockadeBeginRunResponse Refuse(string error) => new() { error = error };
    }

    /// <summary>
    /// Keeps the score of a fight that has just ended. Its result goes to the disk at once, or it would be lost if the
    /// game is closed.
    /// </summary>
    public void Finish(BorderBlockadeService.PendingRunContext run, BorderBlockadeService.ScoreResult score, bool isWon)
    {
        score.isNewRecord =
            !run.practice
            && SaveLoadDataManager.Instance.TryRecordBorderBlockadeBestScore(
                run.eventId,
                run.difficulty,
                score.finalScore,
                score.clearTimeMilliseconds
            )
            && score.finalScore > 0;
        run.End(score);
        Preserve(run, isWon).Watch("keeping the result of a fight at the border");
    }

    /// <summary>
    /// Whoever closes the game in the midst of a fight gives it up: the damage that he has done is paid all the same.
    /// </summary>
    public async Task Leave()
    {
        if (raid.PendingRun is not { combatRecorder.HasBegun: true } run)
            return;
        raid.TryCapturePendingRunFailureScore(out _);
        await Preserve(run, isWon: false);
    }

    /// <summary>
    /// Sends the result and waits for the answer. Null if there is none after a few seconds, or if the queue won't try
    /// again soon.
    /// </summary>
    public async Task<BorderBlockadeSubmitRunResponse?> Submit(bool isWon)
    {
        if (raid.PendingRun is not { } run)
            return null;
        if (run.confirmedSubmitResponse is { } known)
            return known;
        if (!await Preserve(run, isWon))
            return null;
        Clock clock = Game.Current.Clock;
        double latest = clock.RealTime + LongestWaitSeconds;
        string key = run.Report(isWon).idempotencyKey;
        // If the queue is already being sent, this only makes it go on with the new result.
        DurableOutboundQueue.TryFlushAsync(run.ownerUid).Watch("telling the result of a fight at the border");
        while (run.confirmedSubmitResponse is null && clock.RealTime < latest && IsOnItsWay())
            await Task.Yield();
        return run.confirmedSubmitResponse;

        bool IsOnItsWay()
        {
            if (!DurableOutboundQueue.HasPending(run.ownerUid, QueueItemType.BorderBlockadeSubmitRun, key))
                return false;
            return DurableOutboundQueue.IsFlushInProgress
                || DurableOutboundQueue.HasDueBorderBlockadeResult(run.ownerUid);
        }
    }

    /// <summary>Takes over the server's answer to a result. Null if another account plays by now.</summary>
    public BorderBlockadeSubmitRunResponse? Complete(BorderBlockadeSubmitRunResponse answer, ReadTicket asked)
    {
        if (
            asked.AccountGeneration != AccountScopedCacheCoordinator.CurrentGeneration
            || asked.Uid != AuthRuntimeContext.Uid
        )
            return null;
        RaidCoins.Take(answer.rewardItemId, answer.currencyAccountId, answer.rewardBalance, asked);
        if (raid.PendingRun is { } run && run.ownerUid == asked.Uid && run.attemptId == answer.attemptId)
            run.Confirm(answer);
        SaveLoadDataManager.Instance.CacheBorderBlockadeLeaderboardBestScore(
            answer.eventId,
            answer.leaderboardBestScore
        );
        if (answer.leaderboardUpdated)
            LeaderboardService.Forget(LeaderboardService.CategoryBorderBlockade);
        raid.Overview.Change(answer.eventId, season => Apply(season, answer));
        return answer;
    }

    /// <summary>
    /// Puts the result of a fight into the queue on the disk. False if that fails, or for mere practice.
    /// </summary>
    async Task<bool> Preserve(BorderBlockadeService.PendingRunContext run, bool isWon)
    {
        if (run.practice || run.attemptId.Length == 0)
            return false;
        if (run.confirmedSubmitResponse is not null)
            return true;
        if (await RaidMessage.Leave(run.ownerUid, run.eventId, run.releaseChannel, run.Report(isWon)))
        {
            // Whoever gives up before the boss fights has a result, too.
            RaidPayment.UseUp(run);
            UnfinishedRaid.Forget(run.ownerUid);
            return true;
        }
        Log.Warning("[BorderBlockade] the disk refuses the result. It stays in memory, and is tried again.");
        return false;
    }

    static void Apply(BorderBlockadeSeasonStatus season, BorderBlockadeSubmitRunResponse answer)
    {
        season.rewardBalance = answer.rewardBalance;
        season.participationBonusClaimable = answer.participationBonusClaimable;
        season.dailyDropCount = Math.Max(0, answer.dailyDropCount);
        season.dailyDropCap = Math.Max(0, answer.dailyDropCap);
        if (RankOf(answer.highestDifficultyCleared) is not { } rank)
            return;
        season.highestDifficultyCleared = Math.Max(season.highestDifficultyCleared, rank);
        season.nextEnterableDifficulty = RaidOverview.OpenAfterVictories(season);
    }

    /// <summary>The number of a difficulty; null if the text doesn't name one.</summary>
    static int? RankOf(string label) =>
        Enum.TryParse(label, out BorderBlockadeDifficulty difficulty)
        && $"{difficulty}" == label
        && Enum.IsDefined(difficulty)
            ? (int)difficulty
            : null;

    /// <summary>The answer for a practice fight, about which the server isn't asked.</summary>
    BorderBlockadeBeginRunResponse Practise(string eventId, BorderBlockadeDifficulty difficulty) =>
        new()
        {
            ok = true,
            eventId = eventId,
            attemptId = RaidPayment.NewAttempt(eventId),
            difficulty = $"{difficulty}",
            dimensionKey = raid.PeekCachedOverview(allowStale: true)?.dimensionKey ?? 0,
        };

    void TakeKeys(int count, ReadTicket asked)
    {
        if (raid.PeekCachedOverview(allowStale: true) is { } overview)
            overview.dimensionKey = count;
        UserCurrencyManager.Instance.Keys.TakePresent(new() { [ItemIDType.DimensionKey] = count }, asked);
    }
}
