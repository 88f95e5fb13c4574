using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Keeps late answers from replacing newer values. Whoever asks the server takes a ticket first. When an answer
/// confirms a value, that value is marked. If it was marked after a ticket was taken, the answer to that question may
/// be older than what is known, and must not be written. Time is counted by a number that only grows.
/// </summary>
sealed class ReadBarriers
{
    /// <summary>When each value was last confirmed.</summary>
    readonly Dictionary<string, long> _confirmed = [];
    long _count;

    public static string Of(string currency) => "wallet:" + currency;

    /// <summary>Each ticket has a higher number than those before it.</summary>
    public ReadTicket Capture() =>
        new(++_count, AccountScopedCacheCoordinator.CurrentGeneration, AuthRuntimeContext.Uid);

    public void Mark(string key)
    {
        if (key.Length > 0)
            _confirmed[key] = ++_count;
    }

    /// <summary>Whether the value was confirmed after that ticket was taken.</summary>
    public bool IsNewer(string key, ReadTicket asked) => asked.Generation < _confirmed.GetValueOrDefault(key);

    public bool IsAnyNewer(ReadTicket asked) => _confirmed.Values.Any(when => asked.Generation < when);

    /// <summary>Removes the balances for which a newer value is known.</summary>
    public void DropOlder(Dictionary<string, long> balances, ReadTicket asked)
    {
        foreach (string currency in balances.Keys.Where(currency => IsNewer(Of(currency), asked)).ToList())
            balances.Remove(currency);
    }
}
