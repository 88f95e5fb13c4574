/// <summary>How a guide through a stage ended for one account.</summary>
public sealed class StageGuideRecordSave
{
    public string guideId = "";
    public string ownerUid = "";
    public StageGuideOutcome outcome;
}
