using OutGame.Backend;

/// <summary>
/// What was done for quests and the server doesn't know yet. Each amount is told once, one after the other; what comes after it was
/// sent waits for the next time.
/// </summary>
public sealed class QuestProgressReports(DailyQuestManager quests)
{
    /// <summary>By quest, as it was done: more than the quest needs, too. Another day and another player begin a new one.</summary>
    Dictionary<string, int> _pending = [];
    string _day = "";
    bool _isTelling, _mustTellAgain;

    public IReadOnlyDictionary<string, int> Pending => _pending;

    /// <summary>A run that is reported as a whole takes its quests along. One that waits in the camp to go on doesn't.</summary>
    static bool IsForRunReport => BackendFeatureFlags.UseQuestProgressSettlementOnly && SaveLoadDataManager.InstanceOrNone is { ActiveRun.runInProgress: true } && RunSessionReportBuffer.HasAnyActive;

    public void Add(string questId, int amount)
    {
        if (_pending.Count == 0) _day = DailyQuestClientTime.GetAuthoritativeLocalDateString();
        _pending[questId] = _pending.GetValueOrDefault(questId) + amount;
        if (IsForRunReport) HandToRunReport();
    }

    public void Forget() => (_pending, _day) = ([], "");

    public async Task Flush()
    {
        if (_pending.Count == 0) return;
        if (IsForRunReport)
        {
            HandToRunReport();
            return;
        }
        _mustTellAgain = true;
        if (_isTelling) return;
        _isTelling = true;
        try
        {
            while (_mustTellAgain)
            {
                _mustTellAgain = false;
                Dictionary<string, int> pending = _pending;
                foreach ((string quest, int amount) in pending.ToList())
                {
                    // The server would count it for today.
                    if (pending != _pending || quests.IsServerStateStaleForToday()) break;
                    if (await DailyQuestService.ReportQuestProgressAsync(quest, amount) && pending == _pending) Consume(quest, amount);
                }
            }
        }
        finally { _isTelling = false; }
    }

    public List<QuestProgressSyncEntryFb> BuildPendingSnapshot() =>
        [.. _pending.Where(static one => one.Value > 0).Select(one => new QuestProgressSyncEntryFb { questId = one.Key, progress = quests.GetQuestProgress(one.Key) }).Where(static entry => entry.progress > 0)];

    /// <summary>In the order of their names: it is part of what is stored.</summary>
    public List<QuestProgressSyncEntryFb> BuildClaimSnapshot(IEnumerable<string> claimed)
    {
        var told = new SortedDictionary<string, int>(StringComparer.Ordinal);
        foreach (QuestProgressSyncEntryFb entry in BuildPendingSnapshot()) told[entry.questId] = entry.progress;
        foreach (string quest in claimed)
            if (quest.Length > 0 && quests.GetQuestProgress(quest) is > 0 and var progress) told[quest] = progress;
        return [.. told.Select(static one => new QuestProgressSyncEntryFb { questId = one.Key, progress = one.Value })];
    }

    /// <summary>A claim has told it, or will.</summary>
    public void Acknowledge(List<QuestProgressSyncEntryFb> told)
    {
        foreach (QuestProgressSyncEntryFb entry in told)
            if (quests.GetQuestProgress(entry.questId) - Math.Max(0, entry.progress) is > 0 and var since) _pending[entry.questId] = since;
            else _pending.Remove(entry.questId);
    }

    void HandToRunReport()
    {
        foreach ((string quest, int amount) in _pending) RunSessionReportBuffer.AddQuestProgress(quest, amount, _day);
        Forget();
        RunSessionReportBuffer.PersistNow();
    }

    void Consume(string quest, int told)
    {
        if (_pending.GetValueOrDefault(quest) is var left && left > told) _pending[quest] = left - told;
        else if (left == told) _pending.Remove(quest);
    }
}
