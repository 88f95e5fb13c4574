using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Makes the keys by which the server recognises a repeated change.</summary>
static class PurseCalls
{
    public static string NewKey => Guid.NewGuid().ToString("N");

    /// <summary>A new key for a change that this device has made by itself.</summary>
    public static string KeyOf(string change) =>
        string.Create(CultureInfo.InvariantCulture, $"{change}:{Game.Current.Clock.GetUtcNow().UtcTicks}:{NewKey}");

    /// <summary>
    /// Called before the player spends something of this. If the server doesn't know yet how much of it he has earned,
    /// it is told first.
    /// </summary>
    public static Task TellEarned(string what) =>
        UntoldChanges.AddTo(0, what) > 0
            ? DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid)
            : Task.CompletedTask;
}
