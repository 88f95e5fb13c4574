using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Reports the progress to the server, and claims the rewards there.</summary>
public sealed partial class AchievementManager
{
    /// <summary>The only catalog. Stored claims name it.</summary>
    public const string Catalog = "default";

    bool _isTelling;

    /// <summary>
    /// Sends the server what was counted since the last report. During a run, the totals go along with the report of
    /// that run.
    /// </summary>
    public Task FlushPendingProgressAsync()
    {
        if (!_counted.IsUntold || _isTelling)
            return Task.CompletedTask;
        if (!BackendFeatureFlags.UseAchievementProgressSettlementOnly || !RunSessionReportBuffer.HasAnyActive)
            return ForceFlushProgressAsync();
        foreach (AchievementProgressEntryFb entry in CountedTotals.Report())
            RunSessionReportBuffer.RecordAchievementProjection(
                entry.triggerType,
                entry.progress,
                Catalog,
                Server.achievementLastSyncedAtTicks
            );
        RunSessionReportBuffer.PersistNow();
        _counted.MarkTold();
        return Task.CompletedTask;
    }

    /// <summary>Sends all totals to the server, and takes over the achievements that it answers with.</summary>
    public async Task ForceFlushProgressAsync()
    {
        if (_isTelling || !AuthRuntimeContext.Instance.HasSession)
            return;
        RefreshFromSaveCache(emitEvents: true);
        _isTelling = true;
        List<AchievementProgressEntryFb> counted = CountedTotals.Report();
        var report = new AchievementReportRequest
        {
            catalogId = Catalog,
            progressEntries = counted,
            clientTimestampTicks = Server.achievementLastSyncedAtTicks,
        };
        try
        {
            ServerAnswer<AchievementStateResponse> told = await BackendClient.Ask(
                BackendClients.Achievement.ReportProgressAsync(report, CancellationToken.None)
            );
            if (told.Said is { } answer)
                ReplaceState(answer, counted);
        }
        finally
        {
            _isTelling = false;
        }
    }

    /// <summary>Claims the reward of one step, or with step 0 all rewards that wait. It never throws.</summary>
    public async Task<ServerAnswer<AchievementStateResponse>> ClaimRewardAsync(string achievementId, int step)
    {
        List<AchievementProgressEntryFb> counted = CountedTotals.Report();
        string key = Guid.NewGuid().ToString("N");
        ServerAnswer<AchievementStateResponse> answer = await RewardClaim.WhenPaid(() =>
            ExecuteQueuedClaimAsync(achievementId, step, Catalog, key, CancellationToken.None)
        );
        if (answer.Said is { } state)
            ReplaceState(state, counted);
        if (answer.Granted is { } granted)
            RewardSettlement.TakeOver(RewardSettlement.From(granted.grantedRewards), answer.Asked, granted.idempotent);
        // The reward may have been paid all the same.
        else if (answer.IsUnanswered)
            ReadAll().Watch("reading achievements");
        return answer;
    }

    /// <summary>Only asks the server. The caller applies the answer.</summary>
    /// <param name="step">0 for all rewards that wait.</param>
    public static async Task<AchievementStateResponse> ExecuteQueuedClaimAsync(
        string achievementId,
        int step,
        string catalogId,
        string idempotencyKey,
        CancellationToken ct
    )
    {
        // The server decides by the stages that it knows of, so it has to hear of them first.
        await CampaignProgressService.SynchronizeLegacyHnscIfNeededAsync(ct);
        List<AchievementProgressEntryFb> counted = CountedTotals.Report();
        long since = Server.achievementLastSyncedAtTicks;
        return step > 0
            ? await BackendClients.Achievement.ClaimTierAsync(
                new()
                {
                    achievementId = achievementId,
                    tierOrder = step,
                    catalogId = catalogId,
                    idempotencyKey = idempotencyKey,
                    progressEntries = counted,
                    clientTimestampTicks = since,
                },
                ct
            )
            : await BackendClients.Achievement.ClaimAllAsync(
                new()
                {
                    catalogId = catalogId,
                    idempotencyKey = idempotencyKey,
                    progressEntries = counted,
                    clientTimestampTicks = since,
                },
                ct
            );
    }

    async Task ReadAll()
    {
        await ForceFlushProgressAsync();
        BackendClients.InvalidateRewardAuthorityReadCaches(wallet: true, character: false, inventory: false);
        await MailService.SyncServerSideRewardsAsync(silentBalances: true);
    }
}
