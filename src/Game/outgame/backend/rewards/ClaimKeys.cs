using System.Globalization;

namespace OutGame.Backend;

/// <summary>
/// The keys of claims, one for each reward: the server pays it once, however often it is asked. Keys are stored and
/// sent, so their form stays.
/// </summary>
static class ClaimKeys
{
    const int Factor = 31;

    public static string Milestone(string dailyId) => "claim:questMilestone:" + dailyId;

    public static string Quest(string dailyId, string questId) => $"claim:questSingle:{dailyId}:{questId}";

    public static string AllQuests(string dailyId, int signature) => Invariant($"claim:questAll:{dailyId}:{signature}");

    public static string Mail(string mailId) => "claim:mailSingle:" + mailId;

    public static string Pass(string passId, int reachedLevel, int signature) =>
        Invariant($"claim:passAll:{passId}:{reachedLevel}:{signature}");

    public static string Achievement(string catalogId, string achievementId, int tierOrder) =>
        Invariant($"claim:achTier:{catalogId}:{achievementId}:{tierOrder}");

    public static string AllAchievements(string catalogId, int signature) =>
        Invariant($"claim:achAll:{catalogId}:{signature}");

    public static string MembershipGems(string dateKey) => "claim_stargem:" + dateKey;

    public static string SweepTickets(string dateKey) => "claim:sweepPackageDaily:" + dateKey;

    /// <summary>The key is another one on each day of the server.</summary>
    public static string DailyGift(string seasonId, int day) =>
        Invariant($"claim:dailyGift:{seasonId}:{DailyResetPolicy.DayKey()}:{day}");

    /// <param name="rewardIds">The ids in their order, each only once.</param>
    public static string CampaignStars(List<string> rewardIds)
    {
        uint hash = StableHash.Of(string.Concat(rewardIds.Select(static id => id + "|")));
        return Invariant($"claim:campaignStars:{rewardIds.Count}:{hash:x8}");
    }

    /// <summary>The same after each start of the game.</summary>
    public static int HashOf(string text) =>
        text.Aggregate(0, static (hash, letter) => unchecked(hash * Factor + letter));

    /// <summary>
    /// The same for the same quests and rewards, in whatever order and after each start of the game: it is part of a
    /// stored key.
    /// </summary>
    public static int SignatureOf(IReadOnlyList<string> quests, IReadOnlyList<QuestRewardEntryFb> rewards)
    {
        const int Start = 17;
        int sum = Start;
        unchecked
        {
            foreach (string quest in quests.Where(static quest => quest.Length > 0).Order(StringComparer.Ordinal))
                sum = sum * Factor + HashOf(quest);
            foreach (
                QuestRewardEntryFb reward in rewards
                    .Where(static reward => reward is { itemId.Length: > 0, count: > 0 })
                    .OrderBy(static reward => reward.itemId, StringComparer.Ordinal)
                    .ThenBy(static reward => reward.count)
            )
                sum = (sum * Factor + HashOf(reward.itemId)) * Factor + reward.count;
        }
        return sum;
    }

    static string Invariant(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);
}
