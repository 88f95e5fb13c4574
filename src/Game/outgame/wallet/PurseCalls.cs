using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>By which key the server knows a change, and what it must have heard before.</summary>
static class PurseCalls
{
    public static string NewKey => Guid.NewGuid().ToString("N");

    /// <summary>The key of a change that this device makes by itself.</summary>
    public static string KeyOf(string change) =>
        string.Create(CultureInfo.InvariantCulture, $"{change}:{Game.Current.Clock.GetUtcNow().UtcTicks}:{NewKey}");

    /// <summary>The server must have counted what was earned here before it takes a price of it.</summary>
    public static Task TellEarned(string what) =>
        UntoldChanges.AddTo(0, what) > 0
            ? DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid)
            : Task.CompletedTask;
}
