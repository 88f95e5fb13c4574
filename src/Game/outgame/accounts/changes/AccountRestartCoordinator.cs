using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Knows what a change of the account still wants, from the player's choice until he plays in the other account: who
/// may come in, whose save has to be fetched, and whether a late sign-in has spoiled it. It changes nothing itself. The
/// game begins anew on the way, so all this is kept by <see cref="AccountPassage"/>. What must also outlive the program
/// is written by <see cref="TransitionIntent"/>. How far the change has come is only for the log, and stands in
/// AccountRestartCoordinator.Notes.cs.
/// </summary>
public static partial class AccountRestartCoordinator
{
    const string None = "<none>";

    public static AccountRestartFlow CurrentFlow => State.Flow;
    public static int CurrentCredentialCommitGeneration => State.Commit;
    public static string? ActiveTargetUid => State.Target;

    /// <summary>
    /// The account into which an open change leads, also after a stop of the program. Null when there is no change, or
    /// when it doesn't know that yet.
    /// </summary>
    public static string? LeadsTo => IsAccountTransitionActive() && HasConfirmedTarget() ? KnownTarget : null;

    static AccountTransition State => Game.Own<AccountPassage>().Transition;
    static bool IsOpen => State.Flow != AccountRestartFlow.None && TransitionIntent.IsWithin(State.Started);

    /// <summary>Begins a change of the account, in place of one that is still open.</summary>
    /// <param name="fromUid">The account that is left.</param>
    /// <param name="requiresCloudSnapshot">
    /// True when the save on this device belongs to another account, and the target's own has to be fetched.
    /// </param>
    /// <returns>The number of the change.</returns>
    public static int BeginTransition(AccountRestartFlow flow, string? fromUid, bool requiresCloudSnapshot)
    {
        AccountTransition state = State;
        DateTimeOffset now = Game.Current.Clock.GetUtcNow();
        state.Flow = flow;
        state.Target = null;
        state.Started = now;
        state.NeedsSaveOfTarget = requiresCloudSnapshot;
        state.Broken = null;
        TransitionIntent.Begin(flow, now);
        NoteBegin(fromUid);
        return state.Attempt;
    }

    public static void SetTargetUid(string? targetUid)
    {
        State.Target = targetUid;
        if (string.IsNullOrEmpty(targetUid))
            return;
        TransitionIntent.Aim(targetUid);
        if (State.NeedsSaveOfTarget)
            ArmForceCloudPull();
    }

    /// <summary>Counts the attempts to sign in, so that one that ends late is told from the newest.</summary>
    public static int NextCredentialCommitGeneration() => ++State.Commit;

    public static bool IsAccountTransitionActive() => IsOpen || TransitionIntent.IsFresh;

    /// <summary>
    /// Tells whether this start belongs to a change of the account. A change that was interrupted by the end of the
    /// program is taken up again here, or forgotten if it is too old or another account plays.
    /// </summary>
    /// <param name="currentUid">The account that is signed in on this device.</param>
    public static AccountRestartBootMode ResolveBootMode(string? currentUid)
    {
        if (IsOpen)
            return AccountRestartBootMode.AccountTransitionBoot;
        if (!TransitionIntent.IsFresh)
        {
            TransitionIntent.ClearExpired();
            return AccountRestartBootMode.NormalBoot;
        }
        if (
            TransitionIntent.Target is { Length: > 0 } target
            && !string.IsNullOrEmpty(currentUid)
            && target != currentUid
        )
        {
            TransitionIntent.Clear();
            Log.Info($"[account] the way to {Suffix(target)} was broken off, and {Suffix(currentUid)} plays");
            return AccountRestartBootMode.NormalBoot;
        }
        GoOn();
        return AccountRestartBootMode.AccountTransitionBoot;
    }

    public static bool TargetMatches(string uid) => !string.IsNullOrEmpty(uid) && KnownTarget == uid;

    public static bool HasConfirmedTarget() => KnownTarget.Length > 0;

    public static void ArmForceCloudPull() => TransitionIntent.Pull(isNeeded: true);

    public static bool IsForceCloudPullPending(string currentUid) =>
        TransitionIntent.MustPull
        && TransitionIntent.IsWithin(TransitionIntent.Started)
        && (TransitionIntent.Target.Length == 0 || TransitionIntent.Target == currentUid);

    public static void ClearForceCloudPullPending(string reason)
    {
        TransitionIntent.Pull(isNeeded: false);
        Tell(AccountRestartStage.PullCloudRequired, reason);
    }

    /// <summary>
    /// Keeps the save of this device at the next start. The account was only linked to a login, so this save is the
    /// newest.
    /// </summary>
    public static void ArmLinkBootCloudOverwriteSkip(string targetUid) => TransitionIntent.KeepSaveOf(targetUid);

    public static bool IsLinkBootCloudOverwriteSkipPending(string? currentUid) =>
        TransitionIntent.KeepsSaveOf(currentUid);

    public static void ClearLinkBootCloudOverwriteSkip(string reason)
    {
        TransitionIntent.KeepNoSave();
        Tell(AccountRestartStage.ArmRestoreCarryover, reason);
    }

    /// <summary>
    /// Called when a sign-in that was given up has ended after all. Notes whether it has changed the account unasked.
    /// </summary>
    /// <param name="gen">The number of the sign-in.</param>
    /// <param name="lateUserUid">The account that is signed in now.</param>
    /// <param name="expectedTargetUid">The account that should be signed in.</param>
    public static void OnLateCommitCompletion(
        int gen,
        string mode,
        string status,
        string? lateUserUid,
        string? expectedTargetUid
    )
    {
        AccountTransition state = State;
        bool isStale = gen != state.Commit || state.Flow == AccountRestartFlow.None;
        bool isOther =
            !string.IsNullOrEmpty(lateUserUid)
            && !string.IsNullOrEmpty(expectedTargetUid)
            && lateUserUid != expectedTargetUid;
        Log.Warning(
            $"[account] a late {mode} has ended: {status}, stale={isStale}, change={state.Terminal}, "
                + $"{Suffix(lateUserUid)} in place of {Suffix(expectedTargetUid)}"
        );
        if (isStale && isOther)
            state.Broken = "stale_late_completion_changed_current_user";
    }

    /// <summary>True when a late sign-in has changed the account unasked. Nobody is let into the game then.</summary>
    public static bool IsAuthStateBroken(out string reason)
    {
        reason = State.Broken ?? None;
        return State.Broken is not null;
    }

    public static void ClearBrokenAuth() => State.Broken = null;

    /// <summary>Ends a change for good. Nothing of it is left for a later sign-in.</summary>
    public static void Complete(string reason)
    {
        bool wasOpen = State.Flow != AccountRestartFlow.None || TransitionIntent.IsFresh;
        End();
        NoteEnd(AccountRestartTerminal.Completed);
        State.Target = null;
        TransitionIntent.Clear();
        if (wasOpen)
            Tell(AccountRestartStage.Completed, reason);
    }

    /// <summary>
    /// Ends a change that has failed. The player stays in his account. If he signs in to the other one soon after, its
    /// save is still fetched.
    /// </summary>
    public static void FailAndRollback(string reason)
    {
        Tell(AccountRestartStage.FailedRollback, reason);
        End();
        NoteEnd(AccountRestartTerminal.FailedRollback);
        TransitionIntent.GiveUp();
    }

    static string KnownTarget => State.Target is { Length: > 0 } known ? known : TransitionIntent.Target;

    static void End()
    {
        State.Flow = AccountRestartFlow.None;
        State.NeedsSaveOfTarget = false;
        State.Broken = null;
    }

    /// <summary>Goes on with a change during which the program was stopped.</summary>
    static void GoOn()
    {
        AccountTransition state = State;
        state.Target = TransitionIntent.Target;
        state.Flow = TransitionIntent.Flow;
        state.Started = TransitionIntent.Started;
        state.Terminal = AccountRestartTerminal.None;
        Mark(AccountRestartStage.LoadBoot, "goes on after a stop");
    }
}
