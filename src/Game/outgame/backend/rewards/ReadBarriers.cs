using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>When the server has last confirmed what, counted by one number that only grows.</summary>
sealed class ReadBarriers
{
    readonly Dictionary<string, long> _confirmed = [];
    long _count;

    public static string Of(string currency) => "wallet:" + currency;

    public RewardSettlement.ReadTicket Capture() =>
        new(_count, AccountScopedCacheCoordinator.CurrentGeneration, AuthRuntimeContext.Uid);

    public void Mark(string key)
    {
        if (key.Length > 0)
            _confirmed[key] = ++_count;
    }

    public bool IsNewer(string key, RewardSettlement.ReadTicket asked) =>
        asked.Generation < _confirmed.GetValueOrDefault(key);

    /// <summary>Removes the balances of which something newer is known.</summary>
    public void DropOlder(Dictionary<string, long> balances, RewardSettlement.ReadTicket asked)
    {
        foreach (string currency in balances.Keys.Where(currency => IsNewer(Of(currency), asked)).ToList())
            balances.Remove(currency);
    }
}
