using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>How the purse speaks with the server: it leaves a message and goes on.</summary>
static class PurseCalls
{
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
}
