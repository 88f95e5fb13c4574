/// <summary>The quests of today.</summary>
public partial class DailyQuestManager : Singleton<DailyQuestManager>
{
    public void ReportProgress(DailyQuestType type, int amount) { }

    /// <summary>Its reward was paid.</summary>
    public void MarkAsClaimed(string? questId) { }

    /// <summary>The reward for having done enough of them was paid.</summary>
    public void MarkMilestoneAsClaimed() { }

    /// <summary>Asks the server how they stand.</summary>
    public Task SyncAsync() => Task.CompletedTask;
}
