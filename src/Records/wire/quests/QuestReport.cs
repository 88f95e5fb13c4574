/// <summary>Something was done that a quest counts.</summary>
public sealed class QuestReportRequest
{
    public string questId = "";
    public int amount;
    public int clientUtcOffsetMinutes;
}

public sealed class QuestReportResponse
{
    public bool ok;
    public string questId = "";
    public int progress;
}
