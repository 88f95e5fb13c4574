using Engine;
using OutGame.Backend;

/// <summary>
/// Payments that nobody has answered may have been taken. For ten minutes the same wish of the same account goes out under the
/// same key, also after the game was closed, and is paid once.
/// </summary>
public static class PaymentKeys
{
    const string StoreKey = "Wallet.Unanswered.";
    const long RememberedMs = 600_000;

    /// <summary>Null without an answer.</summary>
    /// <param name="wish">All that tells this payment from others.</param>
    /// <param name="newKey">Used unless the same was asked for before.</param>
    /// <param name="refused">Called when the server has answered, but not with what was asked for.</param>
    public static async Task<T?> Pay<T>(string name, string wish, string newKey, Func<string, Task<T>> call, bool showLoading, Action? refused = null) where T : class
    {
        string uid = PurseCalls.Uid, key = Begin(uid, wish, newKey);
        bool isRefused = false;
        T? answer = await PurseCalls.Ask(name, () => call(key), showLoading, _ => isRefused = true);
        if (answer is not null || isRefused) End(uid, wish);
        if (isRefused) refused?.Invoke();
        return answer;
    }

    /// <summary>Nobody has answered it, and it may be paid.</summary>
    public static bool IsOpen(string wish) => Read(PurseCalls.Uid).Exists(payment => payment.wish == wish);

    /// <summary>The key under which it is sent. On the disk before that.</summary>
    internal static string Begin(string uid, string wish, string newKey)
    {
        List<Payment> open = Read(uid);
        if (open.Find(payment => payment.wish == wish) is { } known) return known.key;
        open.Add(new() { wish = wish, key = newKey, atMs = DailyResetPolicy.NowUtcMs });
        Write(uid, open);
        return newKey;
    }

    internal static void End(string uid, string wish)
    {
        List<Payment> open = Read(uid);
        open.RemoveAll(payment => payment.wish == wish);
        Write(uid, open);
    }

    static List<Payment> Read(string uid)
    {
        if (Game.Of<KeyValueStore>().GetText(StoreKey + uid) is not { Length: > 0 } text) return [];
        try
        {
            List<Payment> kept = Game.Own<WireJson>().Read<Payments>(text)?.open ?? [];
            kept.RemoveAll(static payment => Math.Abs(DailyResetPolicy.NowUtcMs - payment.atMs) > RememberedMs);
            return kept;
        }
        catch (WireJsonException problem)
        {
            Log.Warning($"[wallet] payments without an answer can't be read: {problem.Message}");
            return [];
        }
    }

    static void Write(string uid, List<Payment> open)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        if (open.Count == 0) store.Delete(StoreKey + uid);
        else store.SetText(StoreKey + uid, Game.Own<WireJson>().Write(new Payments { open = open }));
        store.Flush();
    }

    sealed class Payments
    {
        public List<Payment> open = [];
    }

    sealed class Payment
    {
        public string wish = "", key = "";
        /// <summary>When it was first asked for, in milliseconds since 1970.</summary>
        public long atMs;
    }
}
