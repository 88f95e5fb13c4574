using Engine;

/// <summary>The coins of raids, as the server last confirmed them. An overview that was asked for earlier may still tell an older number.</summary>
public static partial class BorderBlockadeService
{
    /// <param name="currencyAccountId">A season may keep its coins apart; left out, they lie in the player's bag.</param>
    public static void ApplyConfirmedRewardBalance(string rewardItemId, int confirmedBalance, string? currencyAccountId = null) =>
        Game.Own<ConfirmedCoins>().Counts[string.IsNullOrEmpty(currencyAccountId) ? rewardItemId : currencyAccountId] = Math.Max(0, confirmedBalance);

    /// <summary>Null while nothing was confirmed.</summary>
    /// <param name="name">As above.</param>
    public static int? ConfirmedRewardBalance(string name) => Game.Find<ConfirmedCoins>() is { } coins && coins.Counts.TryGetValue(name, out int count) ? count : null;

    sealed class ConfirmedCoins
    {
        public Dictionary<string, int> Counts { get; } = [];
    }
}
