/// <summary>Ways through the game that only developers have.</summary>
public partial class GameManager
{
    /// <summary>
    /// Made on first access with this manager and then kept, so the jumps below all work through
    /// the same StageJumps.
    /// </summary>
    public StageJumps Jumps => field ??= new(this);

    public void CheatJumpToBossFloor() => Jumps.ToBoss();

    public void CheatJumpToClassicCheckpointFloor(int checkpointFloor) => Jumps.ToClassicCheckpoint(checkpointFloor);

    public void CheatClearCurrentStage() => Jumps.ClearStage();

    public void CheatJumpToCampaignStageFirstFloor(CampaignStageRoute route) => Jumps.ToCampaignStage(route);

    public void CheatJumpToStageFirstFloor(StageType stageType) => Jumps.ToStage(stageType);

    public void CheatJumpToSpecialMap(StageType stageType) => Jumps.ToSpecialMap(stageType);

    /// <summary>
    /// Has no Cheat in its name, yet it takes the same way through Jumps as the methods above.
    /// </summary>
    public void TransitionToKarmaShop() => Jumps.ToKarmaShop();
}
