using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Pays the server for fights and sends it their results. Each fight is an attempt with a name of its own, which is on
/// the disk before the server is asked, so no key is charged twice. If an attempt was paid but never fought, the next
/// fight uses it. A result stays on the disk until the server has confirmed it.
/// </summary>
sealed class RaidRuns(BorderBlockadeService raid)
{
    /// <summary>The server's answer to a player who can't pay for a fight.</summary>
    public const string NoKey = "NOT_ENOUGH_DIMENSION_KEY";

    /// <summary>The server's answer to a player for whom the border isn't open yet.</summary>
    public const string Locked = "BORDER_BLOCKADE_STAGE_4_LOCKED";

    /// <summary>The server's answer to an attempt that was already fought.</summary>
    public const string Fought = "BORDER_BLOCKADE_BEGIN_IDEMPOTENCY_CONFLICT";

    const string PaidKey = "border_blockade.paid_attempt.v1.";
    const double LongestWaitSeconds = 8;

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    /// <summary>Whether there is an attempt that may have been paid but wasn't fought.</summary>
    public static bool IsAttemptWaiting => Store.GetText(PaidKey + AuthRuntimeContext.Uid).Length > 0;

    public async Task<BorderBlockadeBeginRunResponse> Prepare(
        string eventId,
        BorderBlockadeDifficulty difficulty,
        IReadOnlyList<PlayerType> party,
        bool practice,
        CancellationToken ct
    )
    {
        if (party.Count is 0 or > RaidRules.PartySize)
            return Refuse("ERR_PARTY_REQUIRED");
        if (raid.FindSeason(eventId) is not { } season)
            return Refuse("ERR_EVENT_NOT_ACTIVE");
        if (!raid.Registry.TryGet(season.clientConfigId, out BorderBlockadeSeasonConfig? config))
            return Refuse("ERR_CLIENT_CONFIG_MISSING");
        if (config.GetDifficulty(difficulty) is null)
            return Refuse("ERR_DIFFICULTY_CONFIG_MISSING");
        string channel = ReleaseChannelContext.Channel;
        BorderBlockadeBeginRunResponse answer = practice
            ? Practise(eventId, difficulty)
            : await Pay(eventId, difficulty, party, ct);
        if (!answer.ok)
            return answer;
        if (channel != ReleaseChannelContext.Channel)
            return Refuse("ACCOUNT_CONTEXT_CHANGED");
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
        if (!practice)
            TakeKeys(answer.dimensionKey);
        return answer;

        static BorderBlockadeBeginRunResponse Refuse(string error) => new() { error = error };
    }

    /// <summary>Marks the attempt of this fight as used, since the fight has begun. Practice has none.</summary>
    public void NoteFight(BorderBlockadeService.PendingRunContext run)
    {
        if (Store.GetText(PaidKey + run.ownerUid) != run.attemptId)
            return;
        Store.Delete(PaidKey + run.ownerUid);
        Store.Flush();
    }

    /// <summary>
    /// Puts the result of a fight into the queue on the disk. False if that fails, or for mere practice.
    /// </summary>
    public async Task<bool> Preserve(BorderBlockadeService.PendingRunContext run, bool cleared)
    {
        if (run.practice || run.attemptId.Length == 0)
            return false;
        if (run.confirmedSubmitResponse is not null)
            return true;
        run.frozenSubmitRequest ??= RaidScore.ToRequest(run, cleared);
        if (await RaidMessage.Leave(run.ownerUid, run.eventId, run.releaseChannel, run.frozenSubmitRequest))
            return true;
        Log.Warning("[BorderBlockade] the disk refuses the result. It stays in memory, and is tried again.");
        return false;
    }

    /// <summary>
    /// Sends the result and waits for the answer. Null if there is none after a few seconds, or if the queue won't try
    /// again soon.
    /// </summary>
    public async Task<BorderBlockadeSubmitRunResponse?> Submit(bool cleared)
    {
        if (raid.PendingRun is not { } run)
            return null;
        if (run.confirmedSubmitResponse is { } known)
            return known;
        if (!await Preserve(run, cleared))
            return null;
        Clock clock = Game.Current.Clock;
        double latest = clock.RealTime + LongestWaitSeconds;
        string key = run.frozenSubmitRequest!.idempotencyKey; // Preserve has written it.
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
    public BorderBlockadeSubmitRunResponse? Complete(
        BorderBlockadeSubmitRunResponse answer,
        RewardSettlement.ReadTicket asked
    )
    {
        if (
            asked.AccountGeneration != AccountScopedCacheCoordinator.CurrentGeneration
            || asked.Uid != AuthRuntimeContext.Uid
        )
            return null;
        RaidCoins.Take(answer.rewardItemId, answer.currencyAccountId, answer.rewardBalance, asked);
        if (raid.PendingRun is { } run && run.ownerUid == asked.Uid && run.attemptId == answer.attemptId)
            run.confirmedSubmitResponse = answer;
        SaveLoadDataManager.Instance.CacheBorderBlockadeLeaderboardBestScore(
            answer.eventId,
            answer.leaderboardBestScore
        );
        if (answer.leaderboardUpdated)
            LeaderboardService.Forget(LeaderboardService.CategoryBorderBlockade);
        raid.Overview.Change(answer.eventId, season => Apply(season, answer));
        return answer;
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

    static string NewAttempt(string eventId) => $"bb:{eventId}:{Guid.NewGuid():N}";

    /// <summary>The answer for a practice fight, about which the server isn't asked.</summary>
    BorderBlockadeBeginRunResponse Practise(string eventId, BorderBlockadeDifficulty difficulty) =>
        new()
        {
            ok = true,
            eventId = eventId,
            attemptId = NewAttempt(eventId),
            difficulty = $"{difficulty}",
            dimensionKey = raid.PeekCachedOverview(allowStale: true)?.dimensionKey ?? 0,
        };

    /// <summary>
    /// Pays for a fight, or takes up an attempt that was already paid. A new attempt is written to the disk first, so
    /// that after a lost answer the same one is tried again.
    /// </summary>
    static async Task<BorderBlockadeBeginRunResponse> Pay(
        string eventId,
        BorderBlockadeDifficulty difficulty,
        IReadOnlyList<PlayerType> party,
        CancellationToken ct
    )
    {
        string place = PaidKey + AuthRuntimeContext.Uid;
        string waiting = Store.GetText(place);
        if (waiting.Length > 0)
        {
            BorderBlockadeBeginRunResponse again = await Begin(waiting);
            if (again.error != Fought)
                return again;
        }
        string attempt = NewAttempt(eventId);
        Store.SetText(place, attempt);
        if (!Store.Flush())
        {
            Store.Delete(place);
            throw new BackendCallException("borderBlockadeBeginRun", 0, "The disk refuses the attempt.");
        }
        return await Begin(attempt);

        async Task<BorderBlockadeBeginRunResponse> Begin(string attemptId)
        {
            BorderBlockadeBeginRunResponse answer = await BackendClients.BorderBlockade.BeginRunAsync(
                new()
                {
                    eventId = eventId,
                    difficulty = $"{difficulty}",
                    attemptId = attemptId,
                    idempotencyKey = "bb:begin:" + attemptId,
                    appVersion = Application.Version,
                    partyCount = party.Count,
                    party = [.. party.Select(static hero => (int)hero)],
                },
                ct
            );
            answer.ok = answer.error.Length == 0;
            // This attempt was never paid, or has been fought already.
            if (answer.error is NoKey or Fought)
                Store.Delete(place);
            return answer;
        }
    }

    void TakeKeys(int count)
    {
        if (raid.PeekCachedOverview(allowStale: true) is { } overview)
            overview.dimensionKey = count;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Server.dimensionKey = Math.Max(0, count);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        UserCurrencyManager.Instance.NotifyDimensionKeyChangedFromAuthority();
    }
}
