/// <summary>When a guide may begin, and what its end counts for.</summary>
public static class StageGuidePolicy
{
    /// <summary>
    /// Guides don't start without a stage, in the tutorial or in the camp; every other stage
    /// passes.
    /// </summary>
    public static bool IsNormalStage(StageType stage) =>
        stage is not (StageType.None or StageType.Tutorial or StageType.Camp);

    /// <summary>
    /// Only these two outcomes are stored and keep a showOnce guide from starting again. An
    /// interrupted guide stays unseen.
    /// </summary>
    public static bool IsPersistable(StageGuideOutcome outcome) =>
        outcome is StageGuideOutcome.Completed or StageGuideOutcome.Skipped;

    public static bool ShouldRecord(StageGuideDefinition? definition, StageGuideOutcome outcome) =>
        definition is { showOnce: true } && IsPersistable(outcome);

    /// <summary>
    /// The limit itself counts: with a lock until 10.0, a tap at 9.9 is refused and one at 10.0
    /// accepted.
    /// </summary>
    public static bool CanAcceptAdvance(double unscaledNow, double clickableAtUnscaled) =>
        unscaledNow >= clickableAtUnscaled;

    /// <summary>
    /// The order decides: a message that the guide still owns is Active even if it has completed,
    /// and completion only matters once it is gone.
    /// </summary>
    public static StageGuideDisplayState ResolveDisplayState(
        bool shownByGuide,
        bool stillOwnedByGuide,
        bool completedOwnGeneration
    ) =>
        !shownByGuide ? StageGuideDisplayState.Lost
        : stillOwnedByGuide ? StageGuideDisplayState.Active
        : completedOwnGeneration ? StageGuideDisplayState.CompletedSelf
        : StageGuideDisplayState.Lost;

    /// <summary>
    /// Turns Completed or Skipped into Interrupted when the situation has changed, which keeps it
    /// from being recorded. Other outcomes pass unchanged.
    /// </summary>
    public static StageGuideOutcome ResolveFinalOutcome(StageGuideOutcome requested, bool identityStillMatches) =>
        IsPersistable(requested) && !identityStillMatches ? StageGuideOutcome.Interrupted : requested;

    /// <summary>
    /// A negative number means any floor, so 0 is a real requirement. The route is checked only if
    /// the guide asks for a chapter, stage index or difficulty.
    /// </summary>
    public static bool MatchesStageNumber(StageGuideDefinition? definition, in StageGuideContext context) =>
        definition is not null
        && (definition.requiredFloorInStage < 0 || definition.requiredFloorInStage == context.floorInStage)
        && (!definition.RequiresCampaignRoute || MatchesRoute(definition, context));

    /// <summary>
    /// The first check that fails names the result, so an open popup on a wrong stage gives
    /// NotReady, not StageNotAllowed. Nothing is changed here; the caller starts the guide.
    /// </summary>
    public static StageGuideStartResult ResolveStart(
        StageGuideDefinition? definition,
        in StageGuideContext context,
        StageGuideOutcome persistedOutcome
    )
    {
        if (definition is not { IsConfigured: true })
            return StageGuideStartResult.NotConfigured;
        if (context.stageGuideRunning)
            return StageGuideStartResult.AlreadyRunning;
        if (context.tutorialSequenceRunning || context.standaloneGuideActive)
            return StageGuideStartResult.TutorialBusy;
        if (!context.hostActive || context.transitioning || context.popupOpen || context.timePaused)
            return StageGuideStartResult.NotReady;
        if (!IsNormalStage(context.stage) || context.gameMode != definition.requiredGameMode)
            return StageGuideStartResult.StageNotAllowed;
        if (definition.requiredStage != StageType.None && definition.requiredStage != context.stage)
            return StageGuideStartResult.StageNotAllowed;
        if (!MatchesStageNumber(definition, context))
            return StageGuideStartResult.StageNumberMismatch;
        if (!context.runReady)
            return StageGuideStartResult.RunNotReady;
        if (!context.playerReady)
            return StageGuideStartResult.PlayerNotReady;
        if (!context.uiReady)
            return StageGuideStartResult.UiUnavailable;
        if (!context.saveReady)
            return StageGuideStartResult.SaveNotReady;
        // With showOnce, a stored Skipped gives AlreadySeen, while None gives Started. Without
        // showOnce the stored outcome is ignored.
        return definition.showOnce && IsPersistable(persistedOutcome)
            ? StageGuideStartResult.AlreadySeen
            : StageGuideStartResult.Started;
    }

    /// <summary>
    /// Whether the run plays the chapter, difficulty and stage of the campaign that the guide is for.
    /// </summary>
    static bool MatchesRoute(StageGuideDefinition guide, in StageGuideContext context)
    {
        // Needed because a context without a route reports Normal difficulty and stage index -1; a
        // guide that requires only Normal would otherwise match outside the campaign.
        bool isCampaignRun =
            context is { hasCampaignRoute: true, stageIndex: >= 0 } && !string.IsNullOrWhiteSpace(context.runId);
        bool isAnyChapter = string.IsNullOrWhiteSpace(guide.requiredChapterId);
        return isCampaignRun
            && (isAnyChapter || guide.requiredChapterId == context.chapterId)
            && (!guide.requireDifficulty || guide.requiredDifficulty == context.difficulty)
            && (guide.requiredStageIndex < 0 || guide.requiredStageIndex == context.stageIndex);
    }
}
