/// <summary>Takes all rewards of the day, or that for having done enough quests.</summary>
public sealed class QuestClaimContextRequest
{
    public string idempotencyKey = "";
    public List<QuestProgressSyncEntryFb> progressEntries = [];
    public int clientUtcOffsetMinutes;
}
