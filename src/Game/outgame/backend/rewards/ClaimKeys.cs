namespace OutGame.Backend;

/// <summary>
/// Numbers for the keys of claims that are made for several rewards at once. Keys are stored and sent, so the numbers
/// are the same after each start of the program.
/// </summary>
static class ClaimKeys
{
    const int Factor = 31;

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
}
