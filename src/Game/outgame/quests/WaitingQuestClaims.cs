using OutGame.Auth;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>The claims for quests that the server hasn't answered yet.</summary>
static class WaitingQuestClaims
{
    public static void PutOn(QuestDay day)
    {
        foreach (QueueItem item in SnapshotForUid(AuthRuntimeContext.Uid))
            if (Messages.Of(item) is IQuestClaim claim && DayOf(item) == day.Id)
                claim.PutOn(day, item);
    }

    /// <summary>
    /// Whether an earlier claim for quests of the same day still waits. The order matters, since the number of claimed
    /// quests decides whether the chest opens.
    /// </summary>
    public static bool IsBehindAnother(QueueItem claim)
    {
        string? day = DayOf(claim);
        foreach (QueueItem item in SnapshotForUid(claim.uid))
            if (item == claim)
                return false;
            else if (Messages.Of(item) is IQuestClaim and not QuestChestMessage && DayOf(item) == day)
                return true;
        return false;
    }

    public static string? DayOf(QueueItem claim) => claim.Payload<Dated>()?.dailyId;

    /// <summary>The field that all of these claims have.</summary>
    sealed class Dated
    {
        public string dailyId = "";
    }
}
