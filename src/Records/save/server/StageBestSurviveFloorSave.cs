/// <summary>The best floor reached in a stage, or in one stage of a longer row if it has a key.</summary>
public sealed class StageBestSurviveFloorSave
{
    public StageType stageType;
    public int bestFloor1Based;
    public bool hasLinearStageKey;
    public int linearStageKey;
}
