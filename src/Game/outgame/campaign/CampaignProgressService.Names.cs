/*
 * Offers the campaign's workings under one public name, and mostly passes calls on to the classes
 * that do the work. OlderCount and ClearedStages judge how far the player has come, NextStage
 * picks the stage to suggest, and CampaignRuns, StageSweep, ModeSweep and CampaignAllClear ask the
 * server. The Try methods turn a null or zero result into false. Two methods have steps of their
 * own: RecordDeathAsync checks its input and reports the boss before it sends the death, and
 * ApplyClaimStarRewardsResponse puts the told progress into the save and then takes the gems.
 */
using System.Diagnostics.CodeAnalysis;
using OutGame.Backend;

/// <summary>Members that the game itself doesn't call, but code that builds on it may.</summary>
public static partial class CampaignProgressService
{
    // How far the player has come.

    /// <inheritdoc cref="OlderCount.HigherOf"/>
    public static int GetEffectiveHighestClearedStageIndex(
        string chapterId,
        CampaignDifficulty difficulty,
        int campaignHighestClearedStageIndex,
        int highestNormalStageCleared
    ) => OlderCount.HigherOf(chapterId, difficulty, campaignHighestClearedStageIndex, highestNormalStageCleared);

    /// <summary>
    /// Compares the two values it is given and reads nothing from the save itself, so it can judge
    /// progress that hasn't been taken over yet.
    /// </summary>
    public static bool NeedsLegacyHnscSynchronization(CampaignProgressData progress, int highestNormalStageCleared) =>
        !OlderCount.AgreesWith(progress, highestNormalStageCleared);

    /// <summary>Ignores the clears that only the save knows.</summary>
    public static bool IsStageSelectionUnlocked(CampaignProgressData progress) =>
        IsStageSelectionUnlocked(progress, -1);

    /// <summary>
    /// Stage indexes count from 0, so a highestNormalStageCleared of -1 stands for no clear at all,
    /// and 0 for a cleared first stage.
    /// </summary>
    public static bool IsStageSelectionUnlocked(CampaignProgressData progress, int highestNormalStageCleared) =>
        new ClearedStages(progress, highestNormalStageCleared).MayGoBack;

    /// <summary>
    /// Asks whether the cleared stages are known, not whether the player may go back, so its answer
    /// can differ from that of IsStageSelectionUnlocked for the same progress.
    /// </summary>
    public static bool CanOpenStageSelection(CampaignProgressData progress) => new ClearedStages(progress, -1).AreKnown;

    /// <inheritdoc cref="ClearedStages.IsOpen"/>
    public static bool IsTrackUnlocked(string chapterId, CampaignDifficulty difficulty, CampaignTrackProgress track) =>
        ClearedStages.IsOpen(chapterId, difficulty, track);

    /// <summary>For others, who have the progress but don't know when the server was asked for it.</summary>
    public static void ApplyAuthoritativeProgress(CampaignProgressData? progress, bool saveImmediately) =>
        Take(progress, RewardSettlement.CaptureReadTicket(), saveImmediately);

    // Stages.

    /// <summary>How far along the campaign a stage lies, counted from 1. Later stages pay more star seeds.</summary>
    public static bool TryGetStarSeedRewardOrder(CampaignStageRoute route, out int rewardOrder)
    {
        // A null or invalid route is sorted out before the catalog is loaded. That case and a
        // chapter missing from the catalog both give 0, which can't be mistaken for a stage
        // because the orders start at 1.
        rewardOrder = route is { IsValid: true }
            ? CampaignCatalogData
                .LoadDefault()
                .GetChapter(route.chapterId)
                ?.GetStarSeedRewardOrder(route.difficulty, route.stageIndex)
                ?? 0
            : 0;
        return rewardOrder > 0;
    }

    /// <inheritdoc cref="BestFloors.KeyOf"/>
    public static bool TryGetSurvivalStageKey(CampaignStageRoute? route, out int key)
    {
        // A route without a key leaves 0 in the out value, and the method returns false. Callers
        // must check the result before they use the key, or such routes would all share the entry
        // 0.
        key = BestFloors.KeyOf(route) ?? 0;
        return key > 0;
    }

    /// <inheritdoc cref="CampaignStageRoute.Copy"/>
    [return: NotNullIfNotNull(nameof(route))]
    public static CampaignStageRoute? CloneRoute(CampaignStageRoute? route) => route?.Copy();

    /// <inheritdoc cref="NextStage.InLatest"/>
    public static bool TryResolveDefaultNextRoute(
        CampaignCatalogData catalog,
        [NotNullWhen(true)] out CampaignStageRoute? route
    ) => (route = NextStage.InLatest(catalog)) is not null;

    /// <inheritdoc cref="NextStage.WhereHeWas"/>
    public static bool TryResolveLastEnteredNextRoute(
        CampaignCatalogData catalog,
        [NotNullWhen(true)] out CampaignStageRoute? route
    ) => (route = NextStage.WhereHeWas(catalog)) is not null;

    /// <inheritdoc cref="NextStage.Of"/>
    public static bool TryResolveCampDisplayRoute(
        CampaignCatalogData catalog,
        [NotNullWhen(true)] out CampaignStageRoute? route
    ) => (route = NextStage.Of(catalog)) is not null;

    // Requests to the server.

    /// <inheritdoc cref="CampaignRuns.Start"/>
    public static Task<CampaignStartRunResponse> StartRunAsync(
        CampaignStageRoute route,
        int rewardMultiplier,
        CancellationToken ct = default
    ) => CampaignRuns.Start(route, rewardMultiplier, ct);

    /// <inheritdoc cref="CampaignRuns.IsAnswerTo"/>
    public static bool IsMatchingStartRunResponse(CampaignStartRunRequest request, CampaignStartRunResponse response) =>
        CampaignRuns.IsAnswerTo(request, response);

    /// <inheritdoc cref="CampaignRuns.ConfirmClear"/>
    public static Task<CampaignConfirmClearResponse> ConfirmClearAsync(
        string runId,
        CampaignStageRoute route,
        CancellationToken ct = default
    ) => CampaignRuns.ConfirmClear(runId, route, measured: null, ct);

    /// <summary>Tells the server of a lost run. The caller takes the reward.</summary>
    public static async Task<RunRecordDeathV3Response> RecordDeathAsync(
        string? runId,
        string? idempotencyKey,
        CampaignStageRoute? route,
        int rewardStageOrder,
        int stageTotalFloors,
        int clearedFloors,
        int rewardMultiplier,
        CancellationToken ct = default
    )
    {
        // These checks come before anything is sent, so bad input leaves the server untouched.
        // Since the method is async, the exception is kept in the returned task and appears when
        // the caller awaits it.
        if (string.IsNullOrEmpty(runId) || string.IsNullOrEmpty(idempotencyKey) || route is not { IsValid: true })
            throw new ArgumentException("A runId, idempotency key, and valid campaign route are required.");
        // The stage's order and its number of floors must be at least 1, or the call fails. The
        // other two amounts are corrected instead: -2 cleared floors are sent as 0, and a
        // multiplier of 0 as 1.
        ArgumentOutOfRangeException.ThrowIfLessThan(rewardStageOrder, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(stageTotalFloors, 1);
        // Awaited first, so that the boss's defeat is recorded before the death settles the run.
        // If this step throws or is cancelled, the death isn't sent.
        await StageBossKillService.RecordBeforeSettlementAsync(runId, StageBossKillService.WasBossDefeated(runId), ct);
        // The route is copied, so a later change to the caller's route doesn't reach into the
        // request. The idempotency key is passed on as given: a caller that tries again for the
        // same death should use the same key.
        return await BackendClients.Campaign.RecordDeathAsync(
            new()
            {
                runId = runId,
                idempotencyKey = idempotencyKey,
                route = route.Copy(),
                rewardStageOrder = rewardStageOrder,
                stageTotalFloors = stageTotalFloors,
                clearedFloors = Math.Max(0, clearedFloors),
                rewardMultiplier = Math.Max(1, rewardMultiplier),
            },
            ct
        );
    }

    /// <inheritdoc cref="StageSweep.Request"/>
    public static async Task<CampaignSweepResponse> SweepAsync(
        CampaignStageRoute route,
        int rewardMultiplier,
        int rewardStageOrder,
        int stageTotalFloors,
        CancellationToken ct = default
    ) => (await StageSweep.Request(route, rewardMultiplier, rewardStageOrder, stageTotalFloors, ct)).OrFail();

    /// <inheritdoc cref="ModeSweep.Request"/>
    public static async Task<EventSweepResponse> SweepEventAsync(
        GameModeType mode,
        int level,
        int rewardMultiplier,
        CancellationToken ct = default
    ) => (await ModeSweep.Request(mode, level, rewardMultiplier, ct)).OrFail();

    /// <inheritdoc cref="CampaignAllClear.Request"/>
    public static async Task<CampaignAutoClearStarsResponse> AutoClearStarsAsync(
        int playerCombatPower,
        List<CampaignAutoClearCandidate> candidates,
        CancellationToken ct = default
    ) => (await CampaignAllClear.Request(playerCombatPower, candidates, ct)).OrFail();

    /// <summary>Takes over what the server has just paid for stars.</summary>
    public static void ApplyClaimStarRewardsResponse(CampaignClaimStarRewardsResponse response)
    {
        // Counts as an answer to a question asked at this moment, as the response doesn't say when
        // the server was asked. Without progress in it, this step does nothing, and the gems are
        // still taken.
        ApplyAuthoritativeProgress(response.campaignProgress, saveImmediately: false);
        StarGiftMessage.TakeGems(response, isOld: false);
    }
}
