using System.Globalization;
using Engine;

namespace OutGame.Auth;

/// <summary>
/// Keeps a change of the account on the disk, since the program may be stopped in the middle. After ten minutes it is
/// ignored.
/// </summary>
static class TransitionIntent
{
    /// <summary>Stored as long as the change is under way.</summary>
    const string FlowKey = "acct_restart_flow";
    const string StartedKey = "acct_restart_started_ticks",
        TargetKey = "acct_restart_target_uid",
        PullKey = "acct_restart_force_pull_pending";
    const string LinkKey = "acct_restart_link_boot_skip_cloud",
        LinkedKey = "acct_restart_link_boot_uid";

    static readonly TimeSpan _lasts = TimeSpan.FromMinutes(10);

    public static string Target => Store.GetText(TargetKey);

    /// <summary>Null when no change was begun, or its time can't be read.</summary>
    public static DateTimeOffset? Started =>
        long.TryParse(Store.GetText(StartedKey), CultureInfo.InvariantCulture, out long ticks)
        && ticks > 0
        && ticks <= DateTime.MaxValue.Ticks
            ? new(ticks, TimeSpan.Zero)
            : null;

    public static AccountRestartFlow Flow =>
        Enum.TryParse(Store.GetText(FlowKey), out AccountRestartFlow flow)
            ? flow
            : AccountRestartFlow.RestoreExistingAccount;

    public static bool IsFresh => Store.GetText(FlowKey).Length > 0 && IsWithin(Started);
    public static bool MustPull => Store.GetInt(PullKey) == 1;

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    /// <summary>
    /// True when a change leads into an account whose save isn't here yet. Before it has come that far, the player
    /// keeps his account, and needs no server to play on.
    /// </summary>
    public static bool AwaitsSave(KeyValueStore settings) => settings.Has(FlowKey) && settings.Has(PullKey);

    public static bool IsWithin(DateTimeOffset? started) =>
        started is { } begun && Game.Current.Clock.GetUtcNow() - begun <= _lasts;

    public static void Begin(AccountRestartFlow flow, DateTimeOffset now)
    {
        Store.SetText(FlowKey, $"{flow}");
        Store.SetText(StartedKey, now.UtcTicks.ToString(CultureInfo.InvariantCulture));
        Store.Delete(TargetKey);
        Store.Delete(PullKey);
        Store.Flush();
    }

    public static void Aim(string target)
    {
        Store.SetText(TargetKey, target);
        Store.Flush();
    }

    public static void Pull(bool isNeeded)
    {
        if (isNeeded)
            Store.SetInt(PullKey, 1);
        else
            Store.Delete(PullKey);
        Store.Flush();
    }

    /// <summary>
    /// Ends a change that has failed. Its target stays as long as that account's save may have to be fetched. Anything
    /// else would lead the next start to the title, which nobody passes without the server.
    /// </summary>
    public static void GiveUp()
    {
        if (!MustPull)
            Clear();
        Store.Delete(FlowKey);
        Store.Flush();
    }

    public static void Clear()
    {
        foreach (string key in (string[])[FlowKey, TargetKey, StartedKey, PullKey])
            Store.Delete(key);
        Store.Flush();
    }

    /// <summary>Removes a change that has never ended.</summary>
    public static void ClearExpired()
    {
        if ((Store.GetText(FlowKey).Length > 0 || MustPull) && !IsWithin(Started))
            Clear();
    }

    // The next three belong to the first start after a link. Their two keys aren't part of the change, so Clear leaves
    // them.

    public static void KeepSaveOf(string linked)
    {
        Store.SetInt(LinkKey, 1);
        Store.SetText(LinkedKey, linked);
        Store.Flush();
    }

    public static bool KeepsSaveOf(string? uid) =>
        Store.GetInt(LinkKey) == 1 && (Store.GetText(LinkedKey) is "" || Store.GetText(LinkedKey) == uid);

    public static void KeepNoSave()
    {
        Store.Delete(LinkKey);
        Store.Delete(LinkedKey);
        Store.Flush();
    }
}
