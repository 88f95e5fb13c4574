using System.Globalization;
using Engine;

namespace OutGame.Auth;

/// <summary>
/// The change of the account that is under way. It stands in the settings, since the game begins anew in the midst of
/// it, and the program may be stopped. After ten minutes it is ignored.
/// </summary>
static class OpenChange
{
    /// <summary>Stored as long as the change is under way.</summary>
    const string FlowKey = "acct_restart_flow";
    const string StartedKey = "acct_restart_started_ticks",
        TargetKey = "acct_restart_target_uid",
        PullKey = "acct_restart_force_pull_pending";

    static readonly TimeSpan _lasts = TimeSpan.FromMinutes(10);

    /// <summary>
    /// None when no change is under way. A word of another version counts as the flow that takes the most care.
    /// </summary>
    public static AccountRestartFlow Flow =>
        Store.GetText(FlowKey) is not { Length: > 0 } name ? AccountRestartFlow.None
        : Enum.TryParse(name, out AccountRestartFlow flow) ? flow
        : AccountRestartFlow.RestoreExistingAccount;

    /// <summary>The account into which the change leads; null while it isn't known.</summary>
    public static string? Target => Store.GetText(TargetKey) is { Length: > 0 } uid ? uid : null;

    public static bool IsUnderWay => Flow != AccountRestartFlow.None && IsFresh;

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    static bool IsFresh =>
        long.TryParse(Store.GetText(StartedKey), CultureInfo.InvariantCulture, out long ticks)
        && ticks > 0
        && ticks <= DateTime.MaxValue.Ticks
        && Game.Current.Clock.GetUtcNow() - new DateTimeOffset(ticks, TimeSpan.Zero) <= _lasts;

    /// <summary>
    /// True when a change leads into an account whose save isn't here yet. Before it has come that far, the player
    /// keeps his account, and needs no server to play on.
    /// </summary>
    public static bool AwaitsSave(KeyValueStore settings) => settings.Has(FlowKey) && settings.Has(PullKey);

    public static void Begin(AccountRestartFlow flow)
    {
        Store.SetText(FlowKey, $"{flow}");
        Store.SetText(StartedKey, Game.Current.Clock.GetUtcNow().UtcTicks.ToString(CultureInfo.InvariantCulture));
        Store.Delete(TargetKey);
        Store.Delete(PullKey);
        Store.Flush();
    }

    public static void Aim(string target)
    {
        Store.SetText(TargetKey, target);
        Store.Flush();
    }

    /// <summary>The save of the target has to be fetched, since this device has that of another account.</summary>
    public static void AwaitSave()
    {
        Store.SetInt(PullKey, 1);
        Store.Flush();
    }

    public static bool AwaitsSaveOf(string uid) => Store.Has(PullKey) && IsFresh && (Target is null || Target == uid);

    /// <summary>The save of the target was fetched.</summary>
    public static void StopAwaiting()
    {
        Store.Delete(PullKey);
        Store.Flush();
    }

    /// <summary>
    /// Ends a change that has failed. Its target stays as long as that account's save may have to be fetched. Anything
    /// else would lead the next start to the title, which nobody passes without the server.
    /// </summary>
    public static void GiveUp()
    {
        if (!Store.Has(PullKey))
            Forget();
        Store.Delete(FlowKey);
        Store.Flush();
    }

    public static void Forget()
    {
        foreach (string key in (string[])[FlowKey, TargetKey, StartedKey, PullKey])
            Store.Delete(key);
        Store.Flush();
    }

    /// <summary>Forgets a change that has never ended.</summary>
    public static void ForgetOld()
    {
        if (!IsFresh)
            Forget();
    }
}
