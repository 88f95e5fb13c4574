/*
 * Asks the server for its numbers of the player and writes them into the save. FetchAsync first
 * lets waiting reports go out, then asks, and notes for the answer which campaign question it
 * belongs to. Apply finds that number again by the same answer object, so an answer must be handed
 * on as it came. How far a number of the server may lower one here depends on two things: a
 * rollback that was just taken, and runs that are still waiting to be reported.
 */
using System.Runtime.CompilerServices;
using Engine;
using OutGame.Backend;

/// <summary>
/// What the server counts of the player beside the copy of his save: stages, levels, records and lessons.
/// </summary>
public static class ServerSnapshot
{
    /// <summary>
    /// Limits only the wait for the queue, not the request that follows it.
    /// </summary>
    const double LongestFlushSeconds = 8;

    /// <summary>
    /// Null without an answer. What was won on this device is told first, or the server's numbers would lack it.
    /// </summary>
    public static async Task<SaveSnapshotResponse?> FetchAsync(CancellationToken ct = default)
    {
        try
        {
            // WaitAsync gives up the wait, but doesn't stop the flush itself. A cancelled token
            // isn't caught below, so it ends the whole fetch, while a timeout only leads to an
            // earlier question.
            await DurableOutboundQueue
                .FinishFlushAsync(PurseCalls.Uid)
                .WaitAsync(TimeSpan.FromSeconds(LongestFlushSeconds), Game.Current.Clock, ct);
        }
        catch (TimeoutException)
        {
            Log.Info("[save] the server is asked for its numbers before it has heard of everything");
        }
        // Counted before the request goes out, so the number follows the order of asking and not
        // that in which answers arrive.
        int question = CampaignProgressService.CountQuestion();
        SaveSnapshotResponse? answer = (await BackendClient.Ask(BackendClients.Save.GetSnapshotAsync(ct))).Granted;
        ct.ThrowIfCancellationRequested();
        if (answer is not null)
            Game.Own<Questions>().Asked.AddOrUpdate(answer, question);
        return answer;
    }

    /// <summary>Into the save, whoever's it is.</summary>
    /// <param name="appliesHighest">Also how many stages are cleared.</param>
    /// <param name="owner">Whose save it should be. Then the server also learns which lessons it lacks.</param>
    public static void Apply(SaveSnapshotResponse? answer, bool appliesHighest, string? owner)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // Without the server's fields nothing changes, and no save is asked for.
        if (answer?.serverFields is not { } told)
            return;
        ServerAuthorityData server = save.Server;
        // Must come before the line that sets onlyRises: a rollback that is taken lets lower
        // numbers in, even while runs are waiting.
        bool isSetBack =
            told.hasAdminProgressRollbackVersion
            && ProgressRollback.TryTake(save, Math.Max(0, told.adminProgressRollbackVersion));
        // What was won meanwhile is missing in all that it tells.
        bool onlyRises = !isSetBack && RunCalls.IsAnyWaiting(save.Identity.Owner);
        LessonRecords lessons = GameManager.Instance.LessonRecords;
        if (told.tutorialFlags is { } learnt)
            lessons.Take(learnt);
        bool isOwn = !string.IsNullOrEmpty(owner) && save.IsLocalOwnedBy(owner);
        if (isOwn)
            lessons.TellMissing(told.tutorialFlags);
        // An answer that didn't come through FetchAsync has no entry in the table, and is passed
        // on with null as its question.
        if (told.hasCampaignProgress)
            CampaignProgressService.ApplyAuthoritativeProgress(
                told.campaignProgress,
                saveImmediately: false,
                Game.Own<Questions>().Asked.TryGetValue(answer, out object? question) ? (int)question : null
            );
        // After a rollback this number is taken even if the caller didn't ask for it. The lowest
        // value is -1, not 0.
        if (told.hasHighestNormalStageCleared && (isSetBack || appliesHighest))
            CampaignProgressService.ApplyConfirmedHighestNormalStageCleared(
                Math.Max(-1, Count(server.highestNormalStageCleared, told.highestNormalStageCleared))
            );
        CampaignProgressService.NotifyHighestNormalStageClearedChanged();
        // A missing list arrives as an empty one, so it may replace the floors here only if the
        // server says that it sent them.
        save.BestFloors.Take(
            told.bestSurviveFloorsByStage ?? [],
            replacesAll: isSetBack && told.hasBestSurviveFloorsByStage
        );
        if (told.hasAstraLevels)
            AstraManager.Instance.TakeLevels(told.astraAttackLevel, told.astraHpLevel);
        if (told.runStats is { } runs)
        {
            (server.deathCount, server.clearCount) = (
                Count(server.deathCount, Math.Max(0, runs.deathCount)),
                Count(server.clearCount, Math.Max(0, runs.clearCount))
            );
            (server.chapterClearCount, server.highestChapterCleared) = (
                Count(server.chapterClearCount, Math.Max(0, runs.chapterClearCount)),
                Count(server.highestChapterCleared, Math.Max(-1, runs.highestChapterCleared))
            );
        }
        if (told.hasServerProgress)
            TakeModes(told);
        if (isOwn && owner is not null)
            lessons.KnowKarmaFromBefore(owner, isKnownToServer: true);
        save.SaveAccountSoon();

        // With 7 here and 5 there, the result is 7 while a run waits to be reported, but 5 if none
        // does or a rollback was taken.
        int Count(int here, int there) => onlyRises ? Math.Max(here, there) : there;

        void TakeModes(SaveSnapshotServerFields modes)
        {
            // Only the server's number is clamped, before the comparison. Levels start at 1,
            // cleared ones at 0.
            if (modes.hasGoldenGhoulRewardLevel)
                server.goldenGhoulRewardLevel = Count(
                    server.goldenGhoulRewardLevel,
                    Math.Clamp(modes.goldenGhoulRewardLevel, 1, EventModeData.GoldenGhoulMaxLevel)
                );
            if (modes.hasHighestGoldenGhoulCleared)
                server.highestGoldenGhoulCleared = Count(
                    server.highestGoldenGhoulCleared,
                    Math.Clamp(modes.highestGoldenGhoulCleared, 0, EventModeData.GoldenGhoulMaxLevel)
                );
            if (modes.hasClassicChallengeLevel)
                server.classicChallengeLevel = Count(
                    server.classicChallengeLevel,
                    Math.Clamp(modes.classicChallengeLevel, 1, EventModeData.ClassicMaxLevel)
                );
            if (modes.hasHighestClassicChallengeCleared)
                server.highestClassicChallengeCleared = Count(
                    server.highestClassicChallengeCleared,
                    Math.Clamp(modes.highestClassicChallengeCleared, 0, EventModeData.ClassicMaxLevel)
                );
            if (modes.hasStardustLevel)
                server.stardustLevel = Count(server.stardustLevel, Math.Max(1, modes.stardustLevel));
            if (modes.hasHighestStardustCleared)
                server.highestStardustCleared = Count(
                    server.highestStardustCleared,
                    Math.Max(0, modes.highestStardustCleared)
                );
            if (modes.hasAstraAcknowledgedMilestoneTotalLevel)
                server.astraAcknowledgedMilestoneTotalLevel = Count(
                    server.astraAcknowledgedMilestoneTotalLevel,
                    Math.Clamp(modes.astraAcknowledgedMilestoneTotalLevel, 0, AstraManager.MaxTotalLevel)
                );
            // The counterpart of Count for a yes or no: while runs are waiting, a yes here
            // outlasts the server's no.
            if (modes.hasEpicEquipLimitedPackageEligible)
                server.epicEquipLimitedPackageEligible =
                    modes.epicEquipLimitedPackageEligible || onlyRises && server.epicEquipLimitedPackageEligible;
            if (
                modes.hasChallengeBestFloors
                && save.BestFloors.TakeChallenges(modes.challengeBestFloors ?? [], replacesAll: isSetBack)
            )
                ToldProgress.Tell();
            // Unlike the floors above, these are replaced even without a rollback, provided no run
            // is waiting.
            if (modes.hasClassicCheckpointClaimedThrough)
                save.BestFloors.TakePaidThrough(modes.classicCheckpointClaimedThrough ?? [], replacesAll: !onlyRises);
        }
    }

    /// <summary>Which question to the campaign each answer belongs to: a later one may have overtaken it.</summary>
    sealed class Questions
    {
        /// <summary>
        /// The keys are held weakly and compared by reference, so an entry keeps no answer alive.
        /// Values must be reference types, hence the boxed number that Apply casts back.
        /// </summary>
        public ConditionalWeakTable<SaveSnapshotResponse, object> Asked { get; } = [];
    }
}
