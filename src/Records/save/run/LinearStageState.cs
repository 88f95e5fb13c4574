/// <summary>How a row of stages is laid out.</summary>
public sealed class LinearStageState
{
    /// <summary>Of a stage whose save doesn't say how many it has.</summary>
    public const int UsualFloors = 10;

    public StageType stageType;
    public int nodesPerStage;
    public int defaultFloorsPerNode;
    public int stageOrderIndex;
    public int stageSeed;
}
