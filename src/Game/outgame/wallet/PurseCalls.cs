using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>How the purse speaks with the server: it asks and waits, or leaves a message and goes on.</summary>
static class PurseCalls
{
    const float PatienceSeconds = 0.35f;

    /// <summary>Empty while nobody is signed in.</summary>
    public static string Uid => AuthRuntimeContext.Instance.FirebaseUid ?? "";

    public static string NewKey => Guid.NewGuid().ToString("N");

    /// <summary>The key of a change that this device makes by itself.</summary>
    public static string KeyOf(string change) => string.Create(CultureInfo.InvariantCulture, $"{change}:{Game.Current.Clock.GetUtcNow().UtcTicks}:{NewKey}");

    /// <summary>The server learns of the change, once, as soon as it can be reached.</summary>
    /// <param name="payload">Null for a change that is told by its key alone.</param>
    /// <param name="uid">Left out, whoever is signed in.</param>
    /// <param name="wasSent">The server was asked for it, and may have done it.</param>
    /// <param name="starSeeds">What its answer will bring. The purse shows them at once.</param>
    /// <returns>False for something that could never be sent.</returns>
    public static bool Leave(QueueItemType kind, string key, object? payload, string? uid = null, bool wasSent = false, int starSeeds = 0)
    {
        uid ??= Uid;
        QueueItem item = new() { uid = uid, type = kind, idempotencyKey = key, payloadJson = payload is null ? "{}" : Game.Own<WireJson>().Write(payload) };
        if (!DurableOutboundQueue.Enqueue(item)) return false;
        if (wasSent) UntoldChanges.MarkSent(item);
        if (starSeeds > 0)
        {
            UntoldChanges.Expect(item, "StarSeed", starSeeds);
            UserCurrencyManager.InstanceOrNone?.Currencies.ShowStarSeeds(starSeeds);
        }
        DurableOutboundQueue.TryFlushAsync(uid).Watch("telling the server");
        return true;
    }

    /// <summary>The server must have counted what was earned here before it takes a price of it.</summary>
    public static Task TellEarned(string what) => UntoldChanges.AddTo(0, what) > 0 ? DurableOutboundQueue.FinishFlushAsync(Uid) : Task.CompletedTask;

    /// <summary>Null without an answer for the account that asked.</summary>
    /// <param name="refused">Called when the server has answered, but not with what was asked for.</param>
    public static async Task<T?> Ask<T>(string name, Func<Task<T>> call, bool showLoading, Action<BackendApiException>? refused = null) where T : class
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        using var wait = new SlowWait(PatienceSeconds, showLoading);
        try
        {
            T answer = await call();
            return account == AccountScopedCacheCoordinator.CurrentGeneration ? answer : null;
        }
        catch (BackendApiException problem)
        {
            Log.Warning($"[Firebase][wallet] {name} api error code={problem.Code} status={problem.HttpStatus}");
            refused?.Invoke(problem);
        }
        catch (BackendCallException problem) { Log.Warning($"[Firebase][wallet] {name} failed: {problem.Message}"); }
        return null;
    }
}
