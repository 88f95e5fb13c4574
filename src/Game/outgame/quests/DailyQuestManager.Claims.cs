using Engine;
using OutGame.Backend;

/// <content>Which rewards can be claimed, what they are, and which were claimed.</content>
public sealed partial class DailyQuestManager
{
    QuestRewardPreviews _previews = new([], []);

    public int ClaimedSelectedQuestCount => _day.ClaimCount;

    public bool CanClaimQuest(string questId) => !_day.Claimed.Contains(questId) && IsQuestCompleted(questId);

    public List<string> GetClaimableQuests() => [.. _day.Selected.Where(CanClaimQuest)];

    public bool CanClaimMilestone() => _day.CanOpenChest();

    /// <summary>The number of rewards that can be claimed, including that of the chest.</summary>
    public int CountClaimable() => GetClaimableQuests().Count + (CanClaimMilestone() ? 1 : 0);

    public List<QuestProgressSyncEntryFb> BuildClaimProgressSyncSnapshot(string questId) =>
        BuildClaimAllProgressSyncSnapshot([questId]);

    /// <summary>
    /// The progress that is sent with a claim. It is part of a stored request, so the quests are in a fixed order.
    /// </summary>
    public List<QuestProgressSyncEntryFb> BuildClaimAllProgressSyncSnapshot(IEnumerable<string> claimableQuestIds) =>
        [
            .. claimableQuestIds
                .Where(quest => GetQuestProgress(quest) > 0)
                .Order(StringComparer.Ordinal)
                .Select(quest => new QuestProgressSyncEntryFb { questId = quest, progress = GetQuestProgress(quest) }),
        ];

    /// <summary>Called when the server has paid the reward.</summary>
    public void MarkAsClaimed(string questId)
    {
        if (_day.Pay(questId))
            TellClaimed(questId);
    }

    /// <inheritdoc cref="MarkAsClaimed"/>
    public void MarkMilestoneAsClaimed()
    {
        _day.PayMilestone();
        TellClaims();
    }

    /// <summary>Called when the player claims rewards. The claim waits in the queue for the server.</summary>
    /// <param name="withChest">Whether it also opens the chest, if these quests are enough for that.</param>
    internal void Promise(IEnumerable<string> questIds, bool withChest)
    {
        foreach (string quest in questIds)
            if (_day.Promise(quest))
                TellClaimed(quest);
        if (!withChest || !CanClaimMilestone())
            return;
        _day.PromiseMilestone();
        TellClaims();
    }

    public List<QuestRewardEntryFb> GetQuestRewardPreviewEntries(string questId) =>
        _previews.Of([questId], withChest: false);

    public List<QuestRewardEntryFb> GetMilestoneRewardPreviewEntries() => _previews.Of([], withChest: true);

    /// <summary>
    /// The rewards of all quests that can be claimed, and those of the chest if these claims open it.
    /// </summary>
    public List<QuestRewardEntryFb> GetClaimAllRewardPreviewEntries()
    {
        List<string> claimable = GetClaimableQuests();
        return _previews.Of(claimable, withChest: _day.CanOpenChest(claimable.Count));
    }

    void TellClaimed(string questId)
    {
        OnQuestClaimed.Tell(questId, "quests");
        TellClaims();
    }

    void TellClaims()
    {
        _saving.HasNews = true;
        OnMilestoneProgressChanged.Tell(ClaimedSelectedQuestCount, "quests");
    }
}
