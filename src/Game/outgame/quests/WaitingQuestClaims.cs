using OutGame.Auth;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>
/// What a player has taken on one day and the server hasn't answered. It counts as taken, whatever the server says
/// meanwhile.
/// </summary>
public sealed class WaitingQuestClaims
{
    public HashSet<string> Quests { get; } = [];
    public bool HasMilestone { get; private set; }

    /// <param name="claimed">What the server has paid.</param>
    public static WaitingQuestClaims Find(
        string day,
        IReadOnlyList<string> selected,
        DailyQuestConfig config,
        IReadOnlyCollection<string> claimed
    )
    {
        var waiting = new WaitingQuestClaims();
        foreach (QueueItem item in SnapshotForUid(AuthRuntimeContext.Uid))
            switch (item.type)
            {
                case QueueItemType.QuestClaimSingle
                    when item.Payload<QuestClaimSinglePayload>() is { } one && one.dailyId == day:
                    waiting.Quests.Add(one.questId);
                    break;
                case QueueItemType.QuestClaimMilestone when item.Payload<QuestClaimMilestonePayload>()?.dailyId == day:
                    waiting.HasMilestone = true;
                    break;
                case QueueItemType.QuestClaimAll
                    when item.Payload<QuestClaimAllPayload>() is { } all && all.dailyId == day:
                    // This claim takes all quests that were done by then, and the chest if that is enough.
                    foreach (QuestProgressSyncEntryFb entry in all.progressEntries)
                        if (config.GetQuestById(entry.questId) is { } quest && entry.progress >= quest.targetValue)
                            waiting.Quests.Add(entry.questId);
                    waiting.HasMilestone |=
                        selected.Count(quest => claimed.Contains(quest) || waiting.Quests.Contains(quest))
                        >= DailyQuestConfig.MilestoneClaims;
                    break;
            }
        return waiting;
    }

    /// <summary>
    /// Whether an earlier claim of the same day still waits. It decides whether the chest opens: none may overtake it.
    /// </summary>
    public static bool IsBehindAnother(QueueItem claim)
    {
        string? day = DayOf(claim);
        foreach (QueueItem item in SnapshotForUid(claim.uid))
            if (item == claim)
                return false;
            else if (item.type is QueueItemType.QuestClaimSingle or QueueItemType.QuestClaimAll && DayOf(item) == day)
                return true;
        return false;
    }

    public static string? DayOf(QueueItem claim) => claim.Payload<Dated>()?.dailyId;

    /// <summary>The part that all of these claims have.</summary>
    sealed class Dated
    {
        public string dailyId = "";
    }
}
