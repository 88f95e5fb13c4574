using Engine;

/// <summary>Pays the star seeds for a lost run when the server has counted the defeat, but not paid for it.</summary>
static class DeathReward
{
    /// <summary>Asks the server for the star seeds. True if they were paid, or if the run has earned none.</summary>
    /// <param name="order">The stage's place in the scale of rewards, counted from 1.</param>
    /// <param name="mostFloors">The number of floors of the stage; 0 if it isn't known.</param>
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
        // Rewards that the game grants itself use the same key, so the server pays only once.
        bool isGranted = await UserCurrencyManager.Instance.Currencies.Change(
            ItemIDType.StarSeed,
            amount,
            "StageDefeat",
            key: $"runReward:{runId}:0:StarSeed"
        );
        Log.Warning($"[DeathRewardFallback] the server owed {amount} star seeds, isGranted={isGranted}");
        return isGranted;
    }
}
