using Engine;
using OutGame.Backend;

/// <summary>Asks the server about the quests of the day. Whatever fails ends here: nobody gets an exception, nor an empty day.</summary>
public static class DailyQuestService
{
    /// <summary>What is done, however often it is asked for.</summary>
    const string AlreadyClaimed = "ERR_ALREADY_CLAIMED", PaidElsewhere = "already_claimed_other", Repeated = "duplicate_same_key";

    static readonly TimeSpan _cacheTime = TimeSpan.FromSeconds(60);

    static ReadCache<QuestDailyStatusResponse> Cache => Game.Own(static () => new ReadCache<QuestDailyStatusResponse>(_cacheTime, static answer => answer is { currentDate.Length: > 0, selectedQuests.Count: > 0 }));

    /// <summary>Null without an answer.</summary>
    public static async Task<DailyQuestStatus?> GetDailyQuestStatusAsync(bool forceRefresh) => (await BackendClient.Ask(ReadAsync(forceRefresh))).Granted;

    /// <summary>For a screen that says itself what went wrong.</summary>
    public static async Task<DailyQuestStatus> ReadAsync(bool forceRefresh) => Read(await Cache.GetAsync("", Ask, forceRefresh, CancellationToken.None));

    /// <summary>As they stand in the save of whoever plays; null when that is of another day.</summary>
    public static DailyQuestStatus? TryBuildDailyQuestStatusFromLocalServerCache()
    {
        if (!DailyQuestClientTime.IsClockSynced || SaveLoadDataManager.InstanceOrNone is not { } save || !save.DailyTasks.AreOfPlayer) return null;
        ServerAuthorityData kept = save.Server;
        if (kept.dailyQuestLastRefreshDate != DailyQuestClientTime.GetAuthoritativeLocalDateString() || kept.dailyQuestSelectedIds.Count == 0) return null;
        var status = new DailyQuestStatus
        {
            currentDate = kept.dailyQuestLastRefreshDate, selectedQuests = [.. kept.dailyQuestSelectedIds], claimedQuests = [.. kept.dailyQuestClaimedIds], milestoneClaimed = kept.dailyQuestMilestoneClaimed,
            completedCount = kept.dailyQuestSelectedIds.Count(kept.dailyQuestClaimedIds.Contains),
        };
        foreach (DailyQuestProgressEntry entry in kept.dailyQuestProgressList)
            if (entry.questId is { Length: > 0 } quest) status.questProgress[quest] = Math.Max(0, entry.progress);
        return status;
    }

    public static Task<ClaimResponse> ClaimDailyQuestRewardAsync(string questId, List<QuestProgressSyncEntryFb>? progressEntries) => Claim(
        BackendClients.Quest.ClaimRewardAsync(new() { questId = questId, idempotencyKey = NewKey(), progressEntries = progressEntries ?? [] }, CancellationToken.None),
        answer => (new ClaimResponse { ok = answer.ok || answer.error == AlreadyClaimed, questId = answer.questId.Length > 0 ? answer.questId : questId, reason = answer.error, rewards = Sum(answer.rewards) },
            answer.rewards, answer.idempotent || answer.error == AlreadyClaimed));

    public static Task<ClaimAllResponse> ClaimAllDailyQuestRewardsAsync(List<QuestProgressSyncEntryFb>? progressEntries) => Claim(
        BackendClients.Quest.ClaimAllAsync(new() { idempotencyKey = NewKey(), progressEntries = progressEntries ?? [] }, CancellationToken.None),
        static answer => (new ClaimAllResponse { ok = answer.ok, claimedQuests = answer.claimedQuests, reason = answer.error, totalRewards = Sum(answer.rewards) }, answer.rewards, answer.idempotent));

    public static Task<MilestoneClaimResponse> ClaimMilestoneRewardAsync(List<QuestProgressSyncEntryFb>? progressEntries) => Claim(
        BackendClients.Quest.ClaimMilestoneAsync(new() { idempotencyKey = NewKey(), progressEntries = progressEntries ?? [] }, CancellationToken.None),
        static answer => (new MilestoneClaimResponse { ok = answer.ok, reason = answer.error, claimResult = answer.claimResult, rewards = Sum(answer.rewards) },
            answer.rewards, answer.idempotent || answer.claimResult is PaidElsewhere or Repeated));

    /// <summary>True when the server has counted it.</summary>
    public static async Task<bool> ReportQuestProgressAsync(string questId, int amount)
    {
        if (questId.Length == 0 || amount < 1) return true;
        if ((await BackendClient.Ask(BackendClients.Quest.ReportProgressAsync(new() { questId = questId, amount = amount }, CancellationToken.None))).Granted is null) return false;
        Cache.Invalidate();
        return true;
    }

    /// <summary>Another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Cache.Invalidate();

    static async Task<QuestDailyStatusResponse> Ask()
    {
        QuestDailyStatusResponse answer = await BackendClients.Quest.GetDailyStatusAsync(CancellationToken.None);
        if (answer.serverUtcNowMs > 0) DailyQuestClientTime.SyncServerClock(answer.serverUtcNowMs, answer.questUtcOffsetMinutes);
        return answer;
    }

    static string NewKey() => Guid.NewGuid().ToString("N");

    /// <param name="read">Also says what was paid, and whether that may be told from an older answer.</param>
    static async Task<T> Claim<TAnswer, T>(Task<TAnswer> ask, Func<TAnswer, (T Result, List<QuestRewardEntryFb> Rewards, bool IsOld)> read) where TAnswer : class where T : ClaimResult, new()
    {
        ServerAnswer<TAnswer> answer = await BackendClient.Ask(ask);
        if (answer.Said is not { } said) return new() { reason = answer.Refused ?? $"{answer}", isUnanswered = answer.IsUnanswered };
        (T result, List<QuestRewardEntryFb> rewards, bool isOld) = read(said);
        if (!result.ok) return result;
        Cache.Invalidate();
        if (isOld || rewards.Count > 0) RewardSettlement.ApplyConfirmed(RewardSettlement.From(rewards), freshGrant: !isOld);
        return result;
    }

    static DailyQuestStatus Read(QuestDailyStatusResponse answer)
    {
        var status = new DailyQuestStatus
        {
            currentDate = answer.currentDate, selectedQuests = [.. answer.selectedQuests], milestoneClaimed = answer.milestoneClaimed, completedCount = answer.completedCount, milestoneRewardPreview = Sum(answer.milestoneRewardPreview),
        };
        foreach (QuestEntryFb entry in answer.questEntries)
        {
            if (entry.questId.Length == 0) continue;
            status.questProgress[entry.questId] = entry.progress;
            if (entry.claimed) status.claimedQuests.Add(entry.questId);
        }
        foreach (QuestRewardPreviewEntryFb preview in answer.questRewardPreviews)
            if (preview.questId.Length > 0) status.questRewardPreviews[preview.questId] = Sum(preview.rewards);
        return status;
    }

    static Dictionary<string, int> Sum(List<QuestRewardEntryFb> rewards)
    {
        Dictionary<string, int> sums = [];
        foreach (QuestRewardEntryFb reward in rewards)
            if (reward.itemId.Length > 0) sums[reward.itemId] = sums.GetValueOrDefault(reward.itemId) + reward.count;
        return sums;
    }

    /// <summary>The quests of one day. Whoever gets it may change it.</summary>
    public sealed class DailyQuestStatus
    {
        public string currentDate = "";
        public List<string> selectedQuests = [];
        public Dictionary<string, int> questProgress = [];
        public List<string> claimedQuests = [];
        public bool milestoneClaimed;
        public int completedCount;
        /// <summary>By the names of things, as those of the quests.</summary>
        public Dictionary<string, int> milestoneRewardPreview = [];
        public Dictionary<string, Dictionary<string, int>> questRewardPreviews = [];
    }

    public abstract class ClaimResult
    {
        public bool ok;
        /// <summary>For the log.</summary>
        public string reason = "";
        /// <summary>Nobody knows whether it was paid.</summary>
        public bool isUnanswered;
    }

    public sealed class ClaimResponse : ClaimResult
    {
        public string questId = "";
        public Dictionary<string, int> rewards = [];
    }

    public sealed class ClaimAllResponse : ClaimResult
    {
        public List<string> claimedQuests = [];
        public Dictionary<string, int> totalRewards = [];
    }

    public sealed class MilestoneClaimResponse : ClaimResult
    {
        public Dictionary<string, int> rewards = [];
        public string claimResult = "";
    }
}
