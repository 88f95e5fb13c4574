/// <summary>How a row of stages is laid out.</summary>
public sealed class LinearStageState
{
    public StageType stageType;
    public int nodesPerStage;
    public int defaultFloorsPerNode;
    public int stageOrderIndex;
    public int stageSeed;
}
