namespace QuestSystem;

/// <summary>Counts the older quests, one at a time. All of it begins anew with the game.</summary>
public sealed class QuestManager : Singleton<QuestManager>
{
    public required QuestCatalog questCatalog;

    readonly Dictionary<string, int> _progress = [];
    readonly HashSet<string> _completed = [],
        _claimed = [];
    string? _currentQuestId;

    /// <summary>Told with the quest's id.</summary>
    public event Action<string>? OnQuestCompleted,
        OnQuestProgressChanged;

    /// <summary>After the last quest this is the first one again, which is done.</summary>
    public QuestData? GetCurrentQuest() => questCatalog.GetQuestById(_currentQuestId) ?? questCatalog.GetFirstQuest();

    public bool IsCompleted(string questId) => _completed.Contains(questId);

    public bool IsClaimed(string questId) => _claimed.Contains(questId);

    public int GetProgress(string questId) => _progress.GetValueOrDefault(questId);

    /// <param name="foes">How many have fallen.</param>
    public void UpdateProgress(int foes)
    {
        if (GetCurrentQuest() is not { } quest)
            return;
        int now = GetProgress(quest.questId) + foes;
        _progress[quest.questId] = now;
        if (now < quest.targetValue || !_completed.Add(quest.questId))
        {
            OnQuestProgressChanged?.Invoke(quest.questId);
            return;
        }
        _currentQuestId = quest.nextQuestId;
        OnQuestCompleted?.Invoke(quest.questId);
    }

    /// <summary>Pays for a quest. False when it isn't done yet, or was paid before.</summary>
    public bool ClaimReward(string questId)
    {
        if (
            questCatalog.GetQuestById(questId) is not { } quest
            || !_completed.Contains(questId)
            || !_claimed.Add(questId)
        )
            return false;
        ItemManager.Instance.AddGold(quest.gold);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
        return true;
    }

    protected override void Enabled() => EventManager.Instance.OnEnemyDied += CountFoe;

    protected override void Disabled() => EventManager.Instance.OnEnemyDied -= CountFoe;

    void CountFoe(Enemy fallen) => UpdateProgress(1);
}
