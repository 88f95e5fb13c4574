/// <summary>The reward for having done enough quests in a day.</summary>
public sealed class QuestClaimMilestoneResponse
{
    public bool ok;
    public string error = "";
    public List<QuestRewardEntryFb> rewards = [];
    public bool idempotent;
    public string claimResult = "";
}
