/// <summary>
/// The reward track of an account. The k-th reward, counted from 1, is reached at k times
/// <see cref="RewardStepTotalLevel"/>.
/// </summary>
[Folder("astra/rewards")]
public sealed class AstraRewardTable : ContentRecord
{
    public const string ResourcePath = "AstraRewardTable";
    /// <summary>
    /// The distance in total levels between two rewards, and the divisor in GetReachedRewardCount,
    /// so it must not be 0.
    /// </summary>
    public const int RewardStepTotalLevel = AstraLevels.ForGift;

    public List<AstraRewardEntry> rewards = [];

    public int Count => rewards.Count;

    /// <summary>
    /// Integer division drops the levels since the last full step. The cap keeps high levels inside
    /// the list: with 3 rewards, a level of 7 steps gives 3.
    /// </summary>
    public int GetReachedRewardCount(int totalLevel) => Math.Min(Math.Max(0, totalLevel) / RewardStepTotalLevel, Count);

    /// <param name="reachedIndex">Counted from 1.</param>
    public AstraRewardEntry? GetRewardByReachedIndex(int reachedIndex) =>
        reachedIndex >= 1 && reachedIndex <= Count ? rewards[reachedIndex - 1] : null;

    public float SumRewardValueThroughReached(int totalLevel, AstraRewardType rewardType)
    {
        float sum = 0;
        // The count of reached rewards less one is the index of the last one. With none reached
        // the loop starts at -1 and the sum stays 0.
        for (int i = GetReachedRewardCount(totalLevel) - 1; i >= 0; i--)
            if (rewards[i].rewardType == rewardType)
                sum += rewards[i].value;
        return sum;
    }

    /// <summary>
    /// Null before the first step, since place 0 is refused.
    /// </summary>
    public AstraRewardEntry? GetCurrentReward(int totalLevel) =>
        GetRewardByReachedIndex(GetReachedRewardCount(totalLevel));

    public AstraRewardEntry? GetNextReward(int totalLevel) =>
        GetRewardByReachedIndex(GetReachedRewardCount(totalLevel) + 1);

    /// <summary>
    /// With 2 of 5 rewards reached this is 3 steps. The fallback is for a finished or empty track.
    /// </summary>
    public int GetNextGoalLevel(int totalLevel, int fallbackMaxTotalLevel) =>
        GetReachedRewardCount(totalLevel) is var reached && reached < Count
            ? RewardStepTotalLevel * (reached + 1)
            : fallbackMaxTotalLevel;
}
