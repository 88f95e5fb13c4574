/// <summary>All quests whose reward was taken.</summary>
public sealed class QuestClaimAllResponse
{
    public bool ok;
    public string error = "";
    public List<string> claimedQuests = [];
    public List<QuestRewardEntryFb> rewards = [];
    public bool milestoneClaimed;
    public bool idempotent;
}
