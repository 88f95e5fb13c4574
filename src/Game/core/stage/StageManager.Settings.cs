using System.Diagnostics.CodeAnalysis;

/// <summary>
/// With which numbers a stage is played: its floors, how strong its enemies are, and what it may offer.
/// </summary>
public partial class StageManager
{
    /// <summary>The campaign stage that is played, or about to be.</summary>
    public bool TryGetActiveCampaignRoute(
        [NotNullWhen(true)] out CampaignStageRoute? route,
        [NotNullWhen(true)] out StageSetting? setting
    )
    {
        (route, setting) = (RouteOfRun, null);
        return ActiveGameMode == GameModeType.Normal && CampaignCatalog?.TryResolve(route, out _, out setting) == true;
    }

    /// <summary>
    /// The campaign stage that a developer has jumped to. It is played by its own numbers, and its clear counts
    /// nowhere.
    /// </summary>
    public CampaignStageRoute? CampaignStageCheatRoute { get; private set; }

    public void SetCampaignStageCheatRouteOverride(CampaignStageRoute route) =>
        CampaignStageCheatRoute = new()
        {
            chapterId = route.chapterId,
            difficulty = route.difficulty,
            stageIndex = route.stageIndex,
        };

    public void ClearCampaignStageCheatRouteOverride() => CampaignStageCheatRoute = null;

    CampaignStageRoute? RouteOfRun =>
        CampaignProgressService.TryGetActiveRoute(out CampaignStageRoute? route) ? route : CampaignStageCheatRoute;

    /// <summary>
    /// What the run plays by: its campaign stage, or else its place in the list. Before it has one, the next run's.
    /// </summary>
    public StageSetting? GetSettingOfRun()
    {
        if (ActiveGameMode != GameModeType.Normal)
            return GetStageSetting(GetActiveStageType());
        if (TryGetActiveCampaignRoute(out _, out StageSetting? onRoute))
            return onRoute;
        int begun = SaveLoadDataManager.Instance.ActiveRun.normalStageIndex;
        return TryGetNormalStageSettingForGlobalIndex(
            begun >= 0 ? begun : GetUpcomingRunStartGlobalIndex(),
            out StageSetting? listed
        )
            ? listed
            : null;
    }

    /// <summary>Null for what is no stage.</summary>
    public StageSetting? GetStageSetting(StageType stageType)
    {
        if (ActiveGameMode is not GameModeType.Normal and var mode)
            return SpecialSettings.Of(this, mode, stageType);
        if (GetSettingOfRun() is { } own && own.stageType == stageType)
            return own;
        foreach (ChapterData chapter in gameChapters)
        foreach (StageSetting setting in chapter.stages)
            if (setting.stageType == stageType)
                return setting;
        return null;
    }

    public bool NormalUpcomingRunUses4x4Bingo() =>
        ActiveGameMode == GameModeType.Normal
        && GetSettingOfRun() is { stageType: not StageType.Tutorial, use4x4Bingo: true };

    public bool TryGetActiveCharacterOfferPool(
        PlayerType playerType,
        [NotNullWhen(true)] out StageCharacterOfferPool? pool
    )
    {
        pool = null;
        return GetSettingOfRun()?.TryGetCharacterOfferPool(playerType, out pool) == true;
    }

    /// <summary>Empty when the stage offers him what all offer.</summary>
    public List<KarmaCardEffect> GetActiveKarmaPositivePool(PlayerType hero) =>
        TryGetActiveCharacterOfferPool(hero, out StageCharacterOfferPool? pool) && pool.HasKarmaPositivePool
            ? pool.CollectKarmaPositivePool()
            : [.. GetSettingOfRun()?.karmaPositivePool ?? []];

    public bool TryGetActiveKarmaNegativePool(out List<KarmaCardEffect> pool) =>
        (pool = [.. GetSettingOfRun()?.karmaNegativePool ?? []]).Count > 0;

    /// <summary>What the entry to a special mode promises.</summary>
    public List<StageClearRewardEntry> GetEventModeClearRewards(GameModeType mode, int level) =>
        SpecialSettings.RewardsOf(this, mode, level);

    /// <summary>The stage as a row of floors.</summary>
    LinearStageDefinition ResolveDefinition(StageType stageType)
    {
        int floors =
            IsClassicModeActive ? ClassicSegmentFloorCount
            : GetStageSetting(stageType) is { totalFloors: >= 1 } setting ? setting.totalFloors
            : fallbackFloorCount;
        if (!TryGetSpecialMap(stageType, out _))
            floors = Math.Max(floors, 2);
        return new()
        {
            stageType = stageType,
            defaultFloorCount = floors,
            minFloorCount = floors,
            maxFloorCount = floors,
            roomRules = fallbackRoomRules.Clone(),
        };
    }

    /// <summary>The global index under which the save keeps a stage; -1 for none.</summary>
    int GetNormalIndexOf(StageType stageType)
    {
        if (ActiveGameMode != GameModeType.Normal)
            return -1;
        if (TryGetActiveCampaignRoute(out _, out _))
            return GetListedIndexOfRun() ?? -1;
        int begun = SaveLoadDataManager.Instance.ActiveRun.normalStageIndex;
        foreach (
            int index in (ReadOnlySpan<int>)
                [begun, GetUpcomingRunStartGlobalIndex(), SaveLoadDataManager.Instance.CurrentStageIndex]
        )
            if (TryGetNormalStageSettingForGlobalIndex(index, out StageSetting? known) && known.stageType == stageType)
                return index;
        for (int index = 0; TryGetNormalStageSettingForGlobalIndex(index, out StageSetting? setting); index++)
            if (setting.stageType == stageType)
                return index;
        return -1;
    }
}
