using OutGame.Auth;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>
/// The claims of one day that the server hasn't answered yet. Their quests count as claimed, whatever the server says
/// meanwhile.
/// </summary>
public sealed class WaitingQuestClaims
{
    public HashSet<string> Quests { get; } = [];
    public bool HasMilestone { get; private set; }

    /// <param name="claimed">The quests that the server has paid.</param>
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
                    waiting.Quests.UnionWith(DoneIn(all, config));
                    // Such a claim also opens the chest, if its quests are enough for that.
                    waiting.HasMilestone |=
                        selected.Count(quest => claimed.Contains(quest) || waiting.Quests.Contains(quest))
                        >= DailyQuestConfig.MilestoneClaims;
                    break;
            }
        return waiting;
    }

    /// <summary>
    /// Whether an earlier claim of the same day still waits. The order matters, since the number of claims decides
    /// whether the chest opens.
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

    /// <summary>The quests that were completed when the player claimed all of them.</summary>
    static IEnumerable<string> DoneIn(QuestClaimAllPayload claim, DailyQuestConfig config) =>
        claim
            .progressEntries.Where(entry => entry.progress >= config.GetQuestById(entry.questId)?.targetValue)
            .Select(static entry => entry.questId);

    /// <summary>The field that all of these claims have.</summary>
    sealed class Dated
    {
        public string dailyId = "";
    }
}
