/// <summary>The hero has fallen on a stage of the campaign.</summary>
public sealed class CampaignRecordDeathRequest
{
    public string runId = "";
    public string idempotencyKey = "";
    public CampaignStageRoute? route;

    /// <inheritdoc cref="CampaignSweepRequest.rewardStageOrder"/>
    public int rewardStageOrder;
    public int stageTotalFloors;
    public int clearedFloors;
    public int rewardMultiplier = 1;
}
