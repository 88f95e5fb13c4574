using System.Diagnostics.CodeAnalysis;

/// <summary>
/// Finds the numbers by which a stage is played: its floors, how strong its enemies are, and what it may offer.
/// </summary>
public sealed class StageSettings(StageManager stage)
{
    /// <summary>
    /// The campaign stage that a developer has jumped to. It is played by its own numbers, and its clear counts
    /// nowhere.
    /// </summary>
    public CampaignStageRoute? CheatRoute { get; private set; }

    /// <summary>Counts only in the normal mode. In other modes it may be left over from before.</summary>
    internal CampaignStageRoute? RouteOfRun =>
        CampaignProgressService.TryGetActiveRoute(out CampaignStageRoute? route) ? route : CheatRoute;

    /// <summary>
    /// The numbers of the run: those of its campaign stage, or else of its place in the list. Before a run, those of
    /// the next one.
    /// </summary>
    public StageSetting? OfRun
    {
        get
        {
            if (stage.ActiveGameMode != GameModeType.Normal)
                return Of(stage.GetActiveStageType());
            if (TryGetRoute(out _, out StageSetting? onRoute))
                return onRoute;
            int begun = SaveLoadDataManager.Instance.ActiveRun.normalStageIndex;
            return stage.NormalStages.Find(begun >= 0 ? begun : stage.GetUpcomingRunStartGlobalIndex());
        }
    }

    /// <summary>Null when the content has no such stage.</summary>
    public StageSetting? Of(StageType stageType)
    {
        if (stage.ActiveGameMode is not GameModeType.Normal and var mode)
            return SpecialSettings.Of(stage, mode, stageType);
        StageSetting? own = OfRun;
        if (own?.stageType == stageType)
            return own;
        // An update may have moved the place of a run in progress. It goes on with the numbers of the same round.
        return stage
            .gameChapters.OrderByDescending(chapter => own is not null && chapter.stages.Contains(own))
            .SelectMany(chapter => chapter.stages)
            .FirstOrDefault(setting => setting.stageType == stageType);
    }

    /// <summary>The campaign stage that is played, or about to be.</summary>
    public bool TryGetRoute(
        [NotNullWhen(true)] out CampaignStageRoute? route,
        [NotNullWhen(true)] out StageSetting? setting
    )
    {
        route = RouteOfRun;
        setting = null;
        return stage.ActiveGameMode == GameModeType.Normal
            && stage.CampaignCatalog.TryResolve(route, out _, out setting);
    }

    public void JumpTo(CampaignStageRoute route) => CheatRoute = route.Copy();

    public void ForgetJump() => CheatRoute = null;

    /// <summary>Empty when the stage has no cards of its own for him.</summary>
    public List<KarmaCardEffect> KarmaGainsOf(PlayerType hero) =>
        stage.TryGetActiveCharacterOfferPool(hero, out StageCharacterOfferPool? pool) && pool.HasKarmaPositivePool
            ? pool.CollectKarmaPositivePool()
            : [.. OfRun?.karmaPositivePool ?? []];

    /// <summary>The stage as a row of floors.</summary>
    internal StageManager.LinearStageDefinition DefinitionOf(StageType stageType)
    {
        int floors =
            stage.IsClassicModeActive ? StageManager.ClassicSegmentFloorCount
            : Of(stageType) is { totalFloors: >= 1 } setting ? setting.totalFloors
            : stage.fallbackFloorCount;
        floors = Math.Max(floors, stage.FewestFloorsOf(stageType));
        return new()
        {
            stageType = stageType,
            defaultFloorCount = floors,
            minFloorCount = floors,
            maxFloorCount = floors,
            roomRules = stage.fallbackRoomRules.Clone(),
        };
    }
}
