namespace QuestSystem;

/// <summary>
/// Only for developers: counts the quests of the chain, one at a time. What players see are the daily quests, which
/// <see cref="DailyQuestManager"/> counts. Nothing of it is saved, so the chain begins anew at each start of the game.
/// </summary>
public sealed class QuestManager : Singleton<QuestManager>
{
    public required QuestCatalog questCatalog;

    readonly Dictionary<string, int> _progress = [];
    readonly HashSet<string> _completed = [],
        _claimed = [];
    string? _currentQuestId;

    /// <summary>Raised with the quest's id.</summary>
    public event Action<string>? OnQuestCompleted,
        OnQuestProgressChanged;

    /// <summary>
    /// The quest that is being counted. Once the last one is completed, this is the first again, although that is
    /// completed, too.
    /// </summary>
    public QuestData? GetCurrentQuest() => questCatalog.GetQuestById(_currentQuestId) ?? questCatalog.GetFirstQuest();

    public bool IsCompleted(string questId) => _completed.Contains(questId);

    public bool IsClaimed(string questId) => _claimed.Contains(questId);

    public int GetProgress(string questId) => _progress.GetValueOrDefault(questId);

    /// <param name="foes">How many enemies were killed.</param>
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

    /// <summary>Pays the reward of a quest. False when the quest isn't completed, or was paid before.</summary>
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
