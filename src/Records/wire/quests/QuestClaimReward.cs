/// <summary>Takes the reward of a quest.</summary>
public sealed class QuestClaimRewardRequest
{
    public string questId = "";
    public string idempotencyKey = "";
    /// <summary>
    /// The device's own counts travel with the claim, in the same form as in
    /// QuestClaimContextRequest.
    /// </summary>
    public List<QuestProgressSyncEntryFb> progressEntries = [];
    /// <summary>
    /// In minutes, because some zones aren't whole hours: 5:30 ahead of UTC is 330.
    /// </summary>
    public int clientUtcOffsetMinutes;
}

public sealed class QuestClaimRewardResponse
{
    public bool ok;
    public string error = "";
    public string questId = "";
    public List<QuestRewardEntryFb> rewards = [];
    public bool idempotent;
}
