/// <summary>How a row of stages is laid out.</summary>
public sealed class LinearStageState
{
    /// <summary>How many floors a stage has when its save doesn't say so.</summary>
    public const int UsualFloors = 10;

    public StageType stageType;
    public int nodesPerStage;
    public int defaultFloorsPerNode;
    public int stageOrderIndex;
    public int stageSeed;
}
