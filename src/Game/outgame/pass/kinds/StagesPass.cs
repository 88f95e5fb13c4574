using static PassService;

/// <summary>
/// Each stage of the first chapter is a level. The game counts them itself, so a stage cleared a moment ago already
/// shows, and the server may hear of it only before a claim.
/// </summary>
sealed class StagesPass : ChapterPass
{
    public override int Reached(BattlePassDetail pass) =>
        Limit(GetLocalHighestNormalStageClearedForMerge() + 1, HighestOf(pass));

    public override void Refresh(BattlePassDetail pass) => pass.currentLevel = Reached(pass);

    public override Task SyncBeforeClaim() => SyncStageProgressToServerAsync();
}
