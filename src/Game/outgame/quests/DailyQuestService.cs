using Engine;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;

/// <summary>Asks the server about the quests of the day. One answer serves for a minute.</summary>
public static partial class DailyQuestService
{
    static readonly TimeSpan _cacheTime = TimeSpan.FromSeconds(60);

    static ReadCache<QuestDailyStatusResponse> Cache =>
        Game.Own(static () =>
            new ReadCache<QuestDailyStatusResponse>(_cacheTime, static answer =>
                answer is { currentDate.Length: > 0, selectedQuests.Count: > 0 }
            )
        );

    /// <summary>Reads the quests of the day. Null without an answer.</summary>
    public static async Task<DailyQuestStatus?> GetDailyQuestStatusAsync(bool forceRefresh) =>
        (await BackendClient.Ask(ReadAsync(forceRefresh))).Granted;

    /// <summary>Reads the quests for a screen that shows errors itself. Without an answer it throws.</summary>
    public static async Task<DailyQuestStatus> ReadAsync(bool forceRefresh) =>
        Read(await Cache.GetAsync(Ask, forceRefresh, CancellationToken.None));

    /// <summary>The quests in the save. Null when they are of another day or another player.</summary>
    public static DailyQuestStatus? TryBuildDailyQuestStatusFromLocalServerCache() =>
        QuestRecords.Read(SaveLoadDataManager.Instance);

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Cache.Invalidate();

    static async Task<QuestDailyStatusResponse> Ask()
    {
        QuestDailyStatusResponse answer = await BackendClients.Quest.GetDailyStatusAsync(CancellationToken.None);
        if (answer.serverUtcNowMs > 0)
            DailyQuestClientTime.SyncServerClock(answer.serverUtcNowMs, answer.questUtcOffsetMinutes);
        return answer;
    }

    static DailyQuestStatus Read(QuestDailyStatusResponse answer)
    {
        var status = new DailyQuestStatus
        {
            currentDate = answer.currentDate,
            selectedQuests = [.. answer.selectedQuests],
            milestoneClaimed = answer.milestoneClaimed,
            completedCount = answer.completedCount,
            milestoneRewardPreview = SumOf(From(answer.milestoneRewardPreview)),
        };
        foreach (QuestEntryFb entry in answer.questEntries)
        {
            if (entry.questId.Length == 0)
                continue;
            status.questProgress[entry.questId] = entry.progress;
            if (entry.claimed)
                status.claimedQuests.Add(entry.questId);
        }
        foreach (QuestRewardPreviewEntryFb preview in answer.questRewardPreviews)
            if (preview.questId.Length > 0)
                status.questRewardPreviews[preview.questId] = SumOf(From(preview.rewards));
        return status;
    }

    /// <summary>The quests of one day. Each caller gets a record of its own.</summary>
    public sealed class DailyQuestStatus
    {
        public string currentDate = "";
        public List<string> selectedQuests = [];
        public Dictionary<string, int> questProgress = [];
        public List<string> claimedQuests = [];
        public bool milestoneClaimed;
        public int completedCount;

        /// <summary>The amounts by the names of the items, as in the rewards of each quest.</summary>
        public Dictionary<string, int> milestoneRewardPreview = [];
        public Dictionary<string, Dictionary<string, int>> questRewardPreviews = [];
    }
}
