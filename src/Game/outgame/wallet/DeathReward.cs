using Engine;

/// <summary>The star seeds of a lost run that the server has taken note of, but not paid.</summary>
static class DeathReward
{
    /// <summary>Gives the star seeds that are owed. True when nothing is owed any more.</summary>
    /// <param name="order">The place of the stage in the scale of rewards, from 1.</param>
    /// <param name="mostFloors">The number of floors of the stage; 0 when nobody knows it.</param>
    public static async Task<bool> Grant(
        string runId,
        int order,
        int clearedFloors,
        int mostFloors,
        int multiplier,
        float scale
    )
    {
        int floors = Math.Max(0, mostFloors > 0 ? Math.Min(clearedFloors, mostFloors) : clearedFloors);
        int amount = StarSeedReward.Amount(Math.Max(1, order), floors, multiplier, scale > 0 ? scale : 1);
        if (amount < 1)
            return true;
        // The key of the same reward when the device grants it: it comes once.
        bool isGranted = await UserCurrencyManager.Instance.RequestAddStarSeedAsync(
            amount,
            "StageDefeat",
            showLoading: false,
            $"runReward:{runId}:0:StarSeed"
        );
        Log.Warning($"[DeathRewardFallback] the server owed {amount} star seeds, isGranted={isGranted}");
        return isGranted;
    }
}
