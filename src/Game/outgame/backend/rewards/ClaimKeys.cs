using System.Globalization;

namespace OutGame.Backend;

/// <summary>
/// The keys of claims. Each reward has one of its own, so that the server pays it only once, however often it is
/// claimed. Keys are stored and sent, so their form must stay.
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

    /// <summary>Contains the current day, so the same gift has another key on each day.</summary>
    public static string DailyGift(string seasonId, int day) =>
        Invariant($"claim:dailyGift:{seasonId}:{DailyResetPolicy.DayKey()}:{day}");

    /// <param name="rewardIds">The ids in their order, each only once.</param>
    public static string CampaignStars(List<string> rewardIds)
    {
        uint hash = StableHash.Of(string.Concat(rewardIds.Select(static id => id + "|")));
        return Invariant($"claim:campaignStars:{rewardIds.Count}:{hash:x8}");
    }

    /// <summary>Unlike the hash code of a string, this is the same after each start of the program.</summary>
    public static int HashOf(string text) =>
        text.Aggregate(0, static (hash, letter) => unchecked(hash * Factor + letter));

    /// <summary>
    /// A number for a set of quests and rewards, in whatever order they are given. As part of a stored key, it is the
    /// same after each start of the program.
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
