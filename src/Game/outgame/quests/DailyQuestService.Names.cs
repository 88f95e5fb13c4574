/*
 * Sends claims and progress reports for daily quests straight to the server and hands the outcome
 * back as plain response objects. A claim goes out through BackendClient.Ask under a fresh key and
 * returns early with a reason when no answer can be read. Otherwise Settle drops the cached day
 * and takes the rewards over before the response is built. That cache is shared with the status
 * reads of this class, so the next read after a paid claim asks the server again. Callers must
 * look at ok, since a refusal comes back as a response.
 */
using Engine;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;

/// <summary>
/// Claims rewards and reports progress at once, for others who build on this game. Its own claims wait in a queue that
/// outlives a lost connection.
/// </summary>
public static partial class DailyQuestService
{
    public static async Task<ClaimResponse> ClaimDailyQuestRewardAsync(
        string questId,
        List<QuestProgressSyncEntryFb>? progressEntries
    )
    {
        // Each call makes a new key, so calling this twice sends two separate claims, not one
        // claim repeated.
        var request = new QuestClaimRewardRequest
        {
            questId = questId,
            idempotencyKey = NewKey(),
            progressEntries = progressEntries ?? [],
        };
        ServerAnswer<QuestClaimRewardResponse> answer = await BackendClient.Ask(
            BackendClients.Quest.ClaimRewardAsync(request, CancellationToken.None)
        );
        // Without an answer nothing is settled and the cache stays; ok keeps its default of false.
        if (answer.Said is not { } said)
            return new() { questId = questId, reason = ReasonOf(answer) };
        Settle(said.ok, said.rewards, answer.Asked, said.idempotent);
        // If the answer names no quest, the id that was asked for stands in, so the caller can
        // match the response to its claim.
        return new()
        {
            ok = said.ok,
            questId = said.questId.Length > 0 ? said.questId : questId,
            reason = said.error,
            rewards = SumOf(From(said.rewards)),
        };
    }

    public static async Task<ClaimAllResponse> ClaimAllDailyQuestRewardsAsync(
        List<QuestProgressSyncEntryFb>? progressEntries
    )
    {
        ServerAnswer<QuestClaimAllResponse> answer = await BackendClient.Ask(
            BackendClients.Quest.ClaimAllAsync(With(progressEntries), CancellationToken.None)
        );
        if (answer.Said is not { } said)
            return new() { reason = ReasonOf(answer) };
        Settle(said.ok, said.rewards, answer.Asked, said.idempotent);
        return new()
        {
            ok = said.ok,
            claimedQuests = said.claimedQuests,
            totalRewards = SumOf(From(said.rewards)),
            reason = said.error,
        };
    }

    public static async Task<MilestoneClaimResponse> ClaimMilestoneRewardAsync(
        List<QuestProgressSyncEntryFb>? progressEntries
    )
    {
        ServerAnswer<QuestClaimMilestoneResponse> answer = await BackendClient.Ask(
            BackendClients.Quest.ClaimMilestoneAsync(With(progressEntries), CancellationToken.None)
        );
        if (answer.Said is not { } said)
            return new() { reason = ReasonOf(answer) };
        // Either sign is enough: "already_claimed_other" counts as a repeat even when the
        // idempotent flag is false.
        bool isRepeated = said.idempotent || said.claimResult is "duplicate_same_key" or "already_claimed_other";
        Settle(said.ok, said.rewards, answer.Asked, isRepeated);
        return new()
        {
            ok = said.ok,
            rewards = SumOf(From(said.rewards)),
            reason = said.error,
            claimResult = said.claimResult,
        };
    }

    /// <summary>True when the server has counted the progress, or when there is none to report.</summary>
    public static async Task<bool> ReportQuestProgressAsync(string questId, int amount)
    {
        // A negative amount is treated like zero: it returns before any request is made, so
        // progress can't be lowered from here.
        if (questId.Length == 0 || amount < 1)
            return true;
        ServerAnswer<QuestReportResponse> answer = await BackendClient.Ask(
            BackendClients.Quest.ReportProgressAsync(
                new() { questId = questId, amount = amount },
                CancellationToken.None
            )
        );
        // A missing answer and an answer with ok false both end here, and the cached day is kept.
        if (answer.Said is not { ok: true })
            return false;
        // The cached day still holds the progress from before the report and could be served for
        // up to a minute.
        Cache.Invalidate();
        return true;
    }

    /// <summary>Always true, and sends nothing: each claim brings the progress along.</summary>
    public static Task<bool> SyncQuestProgressAsync(Dictionary<string, int> questProgress) => Task.FromResult(true);

    static string NewKey() => Guid.NewGuid().ToString("N");

    /// <summary>
    /// Serves the two claims that name no single quest; null progress is sent as an empty list.
    /// </summary>
    static QuestClaimContextRequest With(List<QuestProgressSyncEntryFb>? progressEntries) =>
        new() { idempotencyKey = NewKey(), progressEntries = progressEntries ?? [] };

    /// <summary>
    /// A refusal by the server comes before the message of a problem; with neither, the reason is
    /// empty.
    /// </summary>
    static string ReasonOf<T>(ServerAnswer<T> answer)
        where T : class => answer.Refused ?? answer.Problem?.Message ?? "";

    /// <param name="isRepeated">The server has paid before, so the counts that it tells may be old.</param>
    static void Settle(bool isPaid, List<QuestRewardEntryFb> rewards, ReadTicket asked, bool isRepeated)
    {
        if (!isPaid)
            return;
        Cache.Invalidate();
        // A first payment with no rewards leaves nothing to take over. A repeat goes on even with
        // an empty list, flagged so that its counts are not taken as new.
        if (isRepeated || rewards.Count > 0)
            TakeOver(From(rewards), asked, isRepeated);
    }

    /// <summary>
    /// A new one reads as a refusal, with ok false and the rest empty but not null, so a failed
    /// claim needs to set only its reason.
    /// </summary>
    public sealed class ClaimResponse
    {
        public bool ok;
        public string questId = "";

        /// <summary>Why it was refused, for the log.</summary>
        public string reason = "";

        /// <summary>The amounts by the names of the items.</summary>
        public Dictionary<string, int> rewards = [];
    }

    /// <inheritdoc cref="ClaimResponse"/>
    public sealed class ClaimAllResponse
    {
        public bool ok;
        public List<string> claimedQuests = [];
        /// <summary>
        /// One sum over the whole answer, not split by quest.
        /// </summary>
        public Dictionary<string, int> totalRewards = [];
        public string reason = "";
    }

    /// <inheritdoc cref="ClaimResponse"/>
    public sealed class MilestoneClaimResponse
    {
        public bool ok;
        public Dictionary<string, int> rewards = [];
        public string reason = "";
        /// <summary>
        /// The server's own word for the outcome; empty when no answer came.
        /// </summary>
        public string claimResult = "";
    }
}
