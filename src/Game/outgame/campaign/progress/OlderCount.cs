using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The save's own count of cleared stages, <see cref="ServerAuthorityData.highestNormalStageCleared"/>, which is older
/// than the chapters ("HNSC" in given names). It rises as soon as a run is won, and the server's progress only once the
/// server has heard of that. Both know the normal stages of the first chapter, where the higher count is what the
/// player sees: ask <see cref="ClearedStages"/> for that.
/// </summary>
static class OlderCount
{
    const int LastStage = CampaignProgressService.LegacyChapterOneNormalLastStageIndex;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>-1 for none.</summary>
    public static int HighestCleared
    {
        get => Save.Server.highestNormalStageCleared;
        private set
        {
            Save.Server.highestNormalStageCleared = value;
            Save.Server.RefreshEventModeUnlocks();
        }
    }

    public static bool Knows(string chapterId, CampaignDifficulty difficulty) =>
        chapterId == CampaignProgressService.Chapter1Id && difficulty == CampaignDifficulty.Normal;

    /// <summary>The highest cleared stage by both counts; -1 for none.</summary>
    public static int HigherOf(string chapterId, CampaignDifficulty difficulty, int told, int own) =>
        Math.Max(Math.Max(-1, told), Knows(chapterId, difficulty) ? Math.Min(own, LastStage) : -1);

    /// <summary>What the server's progress says of the stages that this count knows, too; -1 for nothing.</summary>
    public static int ToldBy(CampaignProgressData progress) =>
        Math.Clamp(Find(progress)?.highestClearedStageIndex ?? -1, -1, LastStage);

    /// <summary>Whether the server's progress says the same as the save's own count.</summary>
    public static bool AgreesWith(CampaignProgressData progress, int own)
    {
        if (own < 0 && ToldBy(progress) < 0)
            return true;
        return progress.legacyMigrationCompleted
            && Find(progress) is { } track
            && track.highestClearedStageIndex == Math.Clamp(own, -1, LastStage);
    }

    public static void RaiseTo(int stageIndex)
    {
        if (HighestCleared < stageIndex)
            HighestCleared = stageIndex;
    }

    /// <summary>
    /// Takes over the highest cleared stage as the server knows it, even when that is lower than ours. Clears that are
    /// still waiting to be sent to the server count on top.
    /// </summary>
    /// <param name="value"><see cref="int.MinValue"/> when the server has told none.</param>
    public static void TakeConfirmed(int value)
    {
        if (value == int.MinValue)
            return;
        int untold = DurableOutboundQueue
            .SnapshotForUid(Save.Identity.Owner)
            .Where(static item => item.type == QueueItemType.RunConfirmClear)
            .Select(static item =>
                item.Payload<DurableOutboundQueue.RunConfirmClearPayload>() is { } clear
                && (
                    RouteInKey.StageOf(clear.route, item.idempotencyKey) is not { } route
                    || Knows(route.chapterId, route.difficulty)
                )
                    ? clear.clearedStageIndex
                    : -1
            )
            .DefaultIfEmpty(-1)
            .Max();
        HighestCleared = Math.Max(untold, value);
        int border = ModeUnlocks.StageFor(GameModeType.BorderBlockade) - 1;
        // The raid opens now, so what was known of it is too old.
        if (value >= border && ToldBy(Save.Server.campaignProgress) < border)
            Game.Find<BorderBlockadeService>()?.InvalidateOverview();
        Save.SaveAccountSoon();
    }

    /// <summary>
    /// Asks the server for its progress when that says something else. False while the two still don't agree.
    /// </summary>
    public static async Task<bool> AgreeWithServer(CancellationToken ct)
    {
        if (AgreesNow())
            return true;
        try
        {
            CampaignGetProgressResponse answer = await CampaignProgressService.RefreshAsync(ct);
            if (answer is { ok: true, migrationDeferredForActiveLegacyRun: false } && AgreesNow())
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

        static bool AgreesNow() => AgreesWith(Save.Server.campaignProgress, HighestCleared);
    }

    static CampaignTrackProgress? Find(CampaignProgressData progress) =>
        ClearedStages.FindTold(progress, CampaignProgressService.Chapter1Id, CampaignDifficulty.Normal);
}
