using Engine;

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

/// <summary>Whether this start ends a change of the account.</summary>
public enum AccountRestartBootMode
{
    NormalBoot = 0,
    AccountTransitionBoot = 1,
}

/// <summary>
/// Knows what a change of the account still wants, from the player's choice until he plays in the other account: who
/// may come in, whose save has to be fetched, and whether a late sign-in has spoiled it. It changes nothing itself.
/// <see cref="OpenChange"/> is the change. How far it has come is only for the log, and stands in
/// AccountRestartCoordinator.Notes.cs.
/// </summary>
public static partial class AccountRestartCoordinator
{
    const string None = "<none>";

    public static AccountRestartFlow CurrentFlow => OpenChange.Flow;
    public static int CurrentCredentialCommitGeneration => SoFar.Commit;
    public static string? ActiveTargetUid => OpenChange.Target;

    /// <summary>
    /// The account into which an open change leads, also after a stop of the program. Null when there is no change, or
    /// when it doesn't know that yet.
    /// </summary>
    public static string? LeadsTo => OpenChange.IsUnderWay ? OpenChange.Target : null;

    static ChangesSoFar SoFar => Game.Own<AccountPassage>().Changes;

    /// <summary>Begins a change of the account, in place of one that is still open.</summary>
    /// <param name="fromUid">The account that is left.</param>
    /// <param name="requiresCloudSnapshot">
    /// True when the save on this device belongs to another account, and the target's own has to be fetched.
    /// </param>
    /// <returns>The number of the change.</returns>
    public static int BeginTransition(AccountRestartFlow flow, string? fromUid, bool requiresCloudSnapshot)
    {
        OpenChange.Begin(flow);
        SoFar.NeedsSaveOfTarget = requiresCloudSnapshot;
        SoFar.Broken = null;
        NoteBegin(fromUid);
        return SoFar.Attempt;
    }

    public static void SetTargetUid(string? targetUid)
    {
        if (string.IsNullOrEmpty(targetUid))
            return;
        OpenChange.Aim(targetUid);
        if (SoFar.NeedsSaveOfTarget)
            ArmForceCloudPull();
    }

    /// <summary>Counts the attempts to sign in, so that one that ends late is told from the newest.</summary>
    public static int NextCredentialCommitGeneration() => ++SoFar.Commit;

    public static bool IsAccountTransitionActive() => OpenChange.IsUnderWay;

    /// <summary>Tells whether this start belongs to a change of the account.</summary>
    /// <inheritdoc cref="ForgetStray"/>
    public static AccountRestartBootMode ResolveBootMode(string? currentUid)
    {
        ForgetStray(currentUid);
        return OpenChange.IsUnderWay ? AccountRestartBootMode.AccountTransitionBoot : AccountRestartBootMode.NormalBoot;
    }

    /// <summary>
    /// Forgets a change that is too old, and one during which the program was stopped, unless the account into which it
    /// leads is signed in by now.
    /// </summary>
    /// <param name="currentUid">The account that is signed in on this device.</param>
    internal static void ForgetStray(string? currentUid)
    {
        if (!OpenChange.IsUnderWay)
            OpenChange.ForgetOld();
        else if (
            SoFar.Attempt == 0
            && !string.IsNullOrEmpty(currentUid)
            && OpenChange.Target is { } target
            && target != currentUid
        )
        {
            Log.Info($"[account] the way to {Suffix(target)} was broken off, and {Suffix(currentUid)} plays");
            OpenChange.Forget();
        }
    }

    public static bool TargetMatches(string uid) => !string.IsNullOrEmpty(uid) && OpenChange.Target == uid;

    public static bool HasConfirmedTarget() => OpenChange.Target is not null;

    public static void ArmForceCloudPull() => OpenChange.AwaitSave();

    public static bool IsForceCloudPullPending(string currentUid) => OpenChange.AwaitsSaveOf(currentUid);

    public static void ClearForceCloudPullPending(string reason)
    {
        OpenChange.StopAwaiting();
        Tell(AccountRestartStage.PullCloudRequired, reason);
    }

    /// <summary>
    /// Keeps the save of this device at the next start. The account was only linked to a login, so this save is the
    /// newest.
    /// </summary>
    public static void ArmLinkBootCloudOverwriteSkip(string targetUid) => LinkedSave.KeepOf(targetUid);

    public static bool IsLinkBootCloudOverwriteSkipPending(string? currentUid) => LinkedSave.IsKeptOf(currentUid);

    public static void ClearLinkBootCloudOverwriteSkip(string reason)
    {
        LinkedSave.KeepNone();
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
        bool isStale = gen != SoFar.Commit || CurrentFlow == AccountRestartFlow.None;
        bool isOther =
            !string.IsNullOrEmpty(lateUserUid)
            && !string.IsNullOrEmpty(expectedTargetUid)
            && lateUserUid != expectedTargetUid;
        Log.Warning(
            $"[account] a late {mode} has ended: {status}, stale={isStale}, change={SoFar.Terminal}, "
                + $"{Suffix(lateUserUid)} in place of {Suffix(expectedTargetUid)}"
        );
        if (isStale && isOther)
            SoFar.Broken = "stale_late_completion_changed_current_user";
    }

    /// <summary>True when a late sign-in has changed the account unasked. Nobody is let into the game then.</summary>
    public static bool IsAuthStateBroken(out string reason)
    {
        reason = SoFar.Broken ?? None;
        return SoFar.Broken is not null;
    }

    public static void ClearBrokenAuth() => SoFar.Broken = null;

    /// <summary>Ends a change for good. Nothing of it is left for a later sign-in.</summary>
    public static void Complete(string reason)
    {
        if (OpenChange.IsUnderWay)
            Tell(AccountRestartStage.Completed, reason);
        End(AccountRestartTerminal.Completed);
        OpenChange.Forget();
    }

    /// <summary>
    /// Ends a change that has failed. The player stays in his account. If he signs in to the other one soon after, its
    /// save is still fetched.
    /// </summary>
    public static void FailAndRollback(string reason)
    {
        Tell(AccountRestartStage.FailedRollback, reason);
        End(AccountRestartTerminal.FailedRollback);
        OpenChange.GiveUp();
    }

    static void End(AccountRestartTerminal how)
    {
        SoFar.NeedsSaveOfTarget = false;
        SoFar.Broken = null;
        NoteEnd(how);
    }
}
