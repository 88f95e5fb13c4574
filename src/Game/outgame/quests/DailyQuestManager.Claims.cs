using Engine;
using OutGame.Backend;

/// <content>Which rewards can be claimed, what they are, and which were claimed.</content>
public sealed partial class DailyQuestManager
{
    QuestRewardPreviews _previews = new([], []);

    public int ClaimedSelectedQuestCount => _day.Selected.Count(_day.Claimed.Contains);

    public bool CanClaimQuest(string questId) => !_day.Claimed.Contains(questId) && IsQuestCompleted(questId);

    public List<string> GetClaimableQuests() => [.. _day.Selected.Where(CanClaimQuest)];

    public bool CanClaimMilestone() =>
        !MilestoneClaimed && ClaimedSelectedQuestCount >= DailyQuestConfig.MilestoneClaims;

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

    /// <summary>Called when the player claims the reward, and again when the server has paid it.</summary>
    public void MarkAsClaimed(string questId)
    {
        if (!_day.Claim(questId))
            return;
        _saving.HasNews = true;
        OnQuestClaimed.Tell(questId, "quests");
        OnMilestoneProgressChanged.Tell(ClaimedSelectedQuestCount, "quests");
    }

    /// <inheritdoc cref="MarkAsClaimed"/>
    public void MarkMilestoneAsClaimed()
    {
        _day.ClaimMilestone();
        _saving.HasNews = true;
        OnMilestoneProgressChanged.Tell(ClaimedSelectedQuestCount, "quests");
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
        return _previews.Of(
            claimable,
            !MilestoneClaimed && ClaimedSelectedQuestCount + claimable.Count >= DailyQuestConfig.MilestoneClaims
        );
    }
}
