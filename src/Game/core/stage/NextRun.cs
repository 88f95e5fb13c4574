/// <summary>On which stage the next run begins, and what follows the stage in play.</summary>
public sealed class NextRun(StageManager stage)
{
    public StageType Stage =>
        stage.ActiveGameMode switch
        {
            GameModeType.Normal when stage.TryGetActiveCampaignRoute(out _, out StageSetting? onRoute) =>
                onRoute.stageType,
            GameModeType.Normal => stage.NormalStages.Find(Index)?.stageType ?? StageType.Prison,
            GameModeType.Classic => ClassicSegments.StageOf(ClassicSegments.Current),
            GameModeType other => UsualStageOf(other),
        };

    /// <summary>
    /// Counts from 0: a stage of the campaign by its place in its own chapter, any other one by its place in
    /// <see cref="NormalStages"/>, or in the classic run. Always 0 in modes with a single stage.
    /// </summary>
    public int Index =>
        stage.ActiveGameMode switch
        {
            GameModeType.Classic => ClassicSegments.Current,
            GameModeType.Normal when stage.TryGetActiveCampaignRoute(out CampaignStageRoute? route, out _) =>
                route.stageIndex,
            GameModeType.Normal => stage.NormalStages.Start,
            _ => 0,
        };

    public StageType UsualStageOf(GameModeType mode) =>
        stage.specialMapRegistry.TryGetForMode(mode, out SpecialMapRegistry.Entry? map) ? map.key
        : mode == GameModeType.Tutorial ? StageType.Tutorial
        : mode == GameModeType.PvP ? StageType.PvP
        : StageType.Prison;

    /// <summary>False behind the last stage.</summary>
    public bool TryGetFollowing(out StageType next)
    {
        if (stage.IsClassicModeActive)
            return stage.Segments.TryPeekNext(out next);
        next =
            stage.NormalStages.IndexOfRun is { } index && stage.NormalStages.Find(index + 1) is { } setting
                ? setting.stageType
                : StageType.None;
        return next != StageType.None;
    }
}
