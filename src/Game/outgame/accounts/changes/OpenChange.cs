using System.Globalization;
using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>Why the player comes into another account, or into the same one anew.</summary>
public enum AccountRestartFlow
{
    None = 0,
    RestoreExistingAccount = 1,
    SwapExistingAccount = 2,
    LinkAccount = 3,
    Logout = 4,
    DeleteReturn = 5,
}

/// <summary>
/// The change of the account that is under way, from the player's choice until he plays in the other account. It stands
/// in the settings, since the game begins anew in the midst of it, and the program may be stopped. After ten minutes it
/// is ignored. Others who build on the game know it as <see cref="AccountRestartCoordinator"/>.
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

    public static bool IsUnderWay => Flow != AccountRestartFlow.None && IsFresh;

    /// <summary>
    /// The account into which the change leads. Null when none is under way, or when it doesn't know that yet.
    /// </summary>
    public static string? LeadsTo => IsUnderWay ? Target : null;

    /// <summary>Like <see cref="LeadsTo"/>, but a change that has failed may still have one.</summary>
    public static string? Target => Store.GetText(TargetKey) is { Length: > 0 } uid ? uid : null;

    /// <summary>Grows with each change that begins.</summary>
    public static int Number => SoFar.Attempt;

    static KeyValueStore Store => Game.Of<KeyValueStore>();
    static ChangesSoFar SoFar => Game.Own<AccountPassage>().Changes;

    /// <summary>
    /// Computers set their clock back a little by themselves. That ends no change, and no change outlasts its time by
    /// hours because a player has done it.
    /// </summary>
    static bool IsFresh =>
        long.TryParse(Store.GetText(StartedKey), CultureInfo.InvariantCulture, out long ticks)
        && ticks > 0
        && ticks <= DateTime.MaxValue.Ticks
        && (Game.Current.Clock.GetUtcNow() - new DateTimeOffset(ticks, TimeSpan.Zero)).Duration() <= _lasts;

    /// <summary>Begins a change, in place of one that is still open.</summary>
    /// <param name="from">The account that is left; null when it isn't known.</param>
    /// <param name="needsSaveOfTarget">
    /// The save on this device belongs to another account than the target, whose own has to be fetched.
    /// </param>
    public static void Begin(AccountRestartFlow flow, string? from, bool needsSaveOfTarget)
    {
        Store.SetText(FlowKey, $"{flow}");
        Store.SetText(StartedKey, Game.Current.Clock.GetUtcNow().UtcTicks.ToString(CultureInfo.InvariantCulture));
        Store.Delete(TargetKey);
        Store.Delete(PullKey);
        Store.Flush();
        SoFar.Attempt++;
        (SoFar.From, SoFar.NeedsSaveOfTarget, SoFar.Broken) = (from, needsSaveOfTarget, null);
        Mark(AccountRestartStage.PreparingBoundary, "begins");
    }

    /// <summary>Says into which account the change leads.</summary>
    /// <param name="target">Nothing changes while it isn't known.</param>
    public static void Aim(string? target)
    {
        if (string.IsNullOrEmpty(target))
            return;
        Store.SetText(TargetKey, target);
        Store.Flush();
        if (SoFar.NeedsSaveOfTarget)
            AwaitSave();
    }

    /// <summary>Ends the change for good. Nothing of it is left for a later sign-in.</summary>
    /// <param name="reason">For the log.</param>
    public static void Complete(string reason)
    {
        if (IsUnderWay)
            Tell(AccountRestartStage.Completed, reason);
        SoFar.End();
        Forget();
    }

    /// <summary>
    /// Ends a change that has failed. The player stays in his account. Its target stays as long as that account's save
    /// may have to be fetched. Anything else would lead the next start to the title, which nobody passes without the
    /// server.
    /// </summary>
    /// <inheritdoc cref="Complete"/>
    public static void GiveUp(string reason)
    {
        Tell(AccountRestartStage.FailedRollback, reason);
        SoFar.End();
        if (!Store.Has(PullKey))
            Forget();
        Store.Delete(FlowKey);
        Store.Flush();
    }

    /// <summary>
    /// Forgets a change that is too old, and one during which the program was stopped, unless the account into which it
    /// leads is signed in by now.
    /// </summary>
    /// <param name="live">The account that is signed in on this device.</param>
    public static void ForgetStray(string? live)
    {
        if (!IsUnderWay)
        {
            // One that has failed may still await a save.
            if (!IsFresh)
                Forget();
            return;
        }
        bool wasStopped = SoFar.Attempt == 0;
        if (!wasStopped || string.IsNullOrEmpty(live) || Target is null || Target == live)
            return;
        Log.Info($"[account] the way to {Suffix(Target)} was broken off, and {Suffix(live)} plays");
        Forget();
    }

    // The save of the target.

    /// <summary>
    /// True when a change leads into an account whose save isn't here yet. Before it has come that far, the player
    /// keeps his account, and needs no server to play on.
    /// </summary>
    public static bool AwaitsSave(KeyValueStore settings) => settings.Has(FlowKey) && settings.Has(PullKey);

    public static bool AwaitsSaveOf(string uid) => Store.Has(PullKey) && IsFresh && (Target is null || Target == uid);

    /// <summary>The save of the target has to be fetched, since this device has that of another account.</summary>
    public static void AwaitSave()
    {
        Store.SetInt(PullKey, 1);
        Store.Flush();
    }

    /// <summary>The save of the target was fetched.</summary>
    public static void StopAwaiting(string reason)
    {
        Store.Delete(PullKey);
        Store.Flush();
        Tell(AccountRestartStage.PullCloudRequired, reason);
    }

    // The log.

    /// <summary>
    /// Notes how far the change has come. The game decides nothing by that, so a new way to change the account may
    /// leave out any stage.
    /// </summary>
    public static void Mark(AccountRestartStage stage, string reason)
    {
        SoFar.Stage = stage;
        Tell(stage, reason);
    }

    /// <summary>Like <see cref="Mark"/>, but the change has come no further by it.</summary>
    public static void Tell(AccountRestartStage stage, string reason) =>
        Log.Info(
            $"[account] change {SoFar.Attempt}, {Flow} from {Suffix(SoFar.From)} to {Suffix(Target)}: {stage}, {reason}"
        );

    static string Suffix(string? uid) => string.IsNullOrEmpty(uid) ? "<none>" : DurableOutboundQueue.UidSuffix(uid);

    static void Forget()
    {
        foreach (string key in (string[])[FlowKey, TargetKey, StartedKey, PullKey])
            Store.Delete(key);
        Store.Flush();
    }
}
