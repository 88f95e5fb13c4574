/// <summary>A run of the classic challenge.</summary>
public sealed class ClassicRunState
{
    public string chapterId = "";
    public string rewardClaimId = "";
    public int selectionSeed;
    public int currentSegmentIndex;
    public int currentGlobalFloorIndex;
    /// <summary>
    /// Empty in a new state while both indices are already 0, so check its count before looking up
    /// a stage.
    /// </summary>
    public List<StageType> selectedStages = [];
    public int highestCheckpointFloorClearedThisRun;
}
