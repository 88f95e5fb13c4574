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

    protected override void Started()
    {
        if (EventManager.Instance is { } events) events.OnEnemyDied += CountKill;
    }

    protected override void Destroyed()
    {
        if (EventManager.TryGetInstance(out EventManager? events)) events.OnEnemyDied -= CountKill;
        base.Destroyed();
    }

    void CountKill(Enemy enemy)
    {
        ReportProgress(DailyQuestType.KillMonster, 1);
        if (enemy.enemyType == EnemyType.GoldenGhoul) ReportProgress(DailyQuestType.KillGoldenGhoul, 1);
    }
}
