using Engine;
using OutGame.Backend;

/// <summary>Asks the server for the progress, and takes over what it tells.</summary>
public static partial class CampaignProgressService
{
    /// <inheritdoc cref="CampaignAnswers.IsReadOwed"/>
    public static bool IsReadOwed => Answers.IsReadOwed;

    /// <summary>For others, who have the progress but don't know when the server was asked for it.</summary>
    public static void ApplyAuthoritativeProgress(CampaignProgressData? progress, bool saveImmediately) =>
        Take(progress, RewardSettlement.CaptureReadTicket(), saveImmediately);

    /// <summary>
    /// Takes over the progress that an answer tells. If a later question was answered before, it is ignored, and the
    /// server is asked again.
    /// </summary>
    /// <param name="asked">When the server was asked, as the answer says.</param>
    public static void Take(
        CampaignProgressData? progress,
        RewardSettlement.ReadTicket asked,
        bool saveImmediately = false
    )
    {
        if (progress is null)
            return;
        if (!Answers.TryTake(asked))
        {
            ReadAheadAsync().Watch("reading the campaign");
            return;
        }
        StageBossKillService.PreserveConfirmedCounts(progress);
        Save.Server.campaignProgress = progress;
        int stored = GetStoredChapterOneNormalHighestClearedStageIndex(progress);
        if (Save.Server.highestNormalStageCleared < stored)
        {
            Save.Server.highestNormalStageCleared = stored;
            Save.Server.RefreshEventModeUnlocks();
        }
        PassService.InvalidateCachesForStageProgress();
        Save.SaveCheckpoint(SaveMode.MetaOnly, saveImmediately);
        Answers.Tell();
    }

    /// <summary>
    /// Takes over the highest cleared stage as the server knows it, even when that is lower than ours. Clears that are
    /// still waiting to be sent to the server count on top.
    /// </summary>
    /// <param name="value"><see cref="int.MinValue"/> when the server has told none.</param>
    public static void ApplyConfirmedHighestNormalStageCleared(int value)
    {
        if (value == int.MinValue)
            return;
        int untold = DurableOutboundQueue
            .SnapshotForUid(Save.Identity.Owner)
            .Where(static item =>
                item.type == QueueItemType.RunConfirmClear
                && (
                    RouteInKey.Read(item.idempotencyKey) is not { } route
                    || IsFirstNormal(route.chapterId, route.difficulty)
                )
            )
            .Select(static item => item.Payload<DurableOutboundQueue.RunConfirmClearPayload>()?.clearedStageIndex ?? -1)
            .DefaultIfEmpty(-1)
            .Max();
        Save.Server.highestNormalStageCleared = Math.Max(untold, value);
        int border = ModeUnlocks.StageFor(GameModeType.BorderBlockade) - 1;
        // The raid opens now, so what was known of it is too old.
        if (value >= border && GetStoredChapterOneNormalHighestClearedStageIndex(Progress) < border)
            Game.Find<BorderBlockadeService>()?.InvalidateOverview();
        Save.Server.RefreshEventModeUnlocks();
        Save.SaveAccountSoon();
    }

    /// <summary>Calls at the same time share one question. Cancelling one of them leaves the others waiting.</summary>
    public static Task<CampaignGetProgressResponse> RefreshAsync(CancellationToken ct = default) =>
        Answers.Read().WaitAsync(ct);

    /// <summary>
    /// Reads the progress before anybody waits for it. Nothing is lost when the server can't be reached: the camp soon
    /// asks again.
    /// </summary>
    public static async Task ReadAheadAsync()
    {
        try
        {
            await BackendClient.Ask(RefreshAsync());
        }
        // Thrown when the answer about defeated bosses can't be used.
        catch (InvalidOperationException problem)
        {
            Log.Info($"[CampaignProgress] {problem.Message}");
        }
    }

    /// <summary>
    /// Asks the server when its progress and the save's own count (HNSC) disagree. False while they still do.
    /// </summary>
    public static async Task<bool> SynchronizeLegacyHnscIfNeededAsync(CancellationToken ct = default)
    {
        if (!NeedsLegacyHnscSynchronization())
            return true;
        try
        {
            CampaignGetProgressResponse answer = await RefreshAsync(ct);
            if (answer is { ok: true, migrationDeferredForActiveLegacyRun: false } && !NeedsLegacyHnscSynchronization())
                return true;
            Log.Warning(
                "[CampaignProgress] Legacy HNSC synchronization is still pending; "
                    + $"deferred={answer.migrationDeferredForActiveLegacyRun}."
            );
        }
        catch (Exception problem)
        {
            Log.Warning($"[CampaignProgress] Legacy HNSC synchronization failed: {problem.Message}");
        }
        return false;
    }

    public static void NotifyHighestNormalStageClearedChanged() => _ = SynchronizeLegacyHnscIfNeededAsync();
}
