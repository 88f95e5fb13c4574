using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>Whether this start ends a change of the account.</summary>
public enum AccountRestartBootMode
{
    NormalBoot = 0,
    AccountTransitionBoot = 1,
}

/// <summary>How a change of the account has ended.</summary>
public enum AccountRestartTerminal
{
    None = 0,
    Completed = 1,
    FailedRollback = 2,
}

/// <summary>
/// By these names others who build on the game know the change of the account that is under way. Code of the game asks
/// <see cref="OpenChange"/> and <see cref="LinkedSave"/>.
/// </summary>
public static class AccountRestartCoordinator
{
    public static int CurrentAttemptId => SoFar.Attempt;
    public static AccountRestartStage CurrentStage => SoFar.Stage;
    public static AccountRestartFlow CurrentFlow => OpenChange.Flow;
    public static int CurrentCredentialCommitGeneration => SoFar.Commit;
    public static string? ActiveTargetUid => OpenChange.Target;

    static ChangesSoFar SoFar => Game.Own<AccountPassage>().Changes;

    // A change, from its begin to its end.

    /// <returns>The number of the change.</returns>
    public static int BeginTransition(AccountRestartFlow flow, string? fromUid, bool requiresCloudSnapshot)
    {
        OpenChange.Begin(flow, fromUid, requiresCloudSnapshot);
        return SoFar.Attempt;
    }

    public static void SetTargetUid(string? targetUid) => OpenChange.Aim(targetUid);

    public static bool IsAccountTransitionActive() => OpenChange.IsUnderWay;

    /// <inheritdoc cref="OpenChange.ForgetStray"/>
    public static AccountRestartBootMode ResolveBootMode(string? currentUid)
    {
        OpenChange.ForgetStray(currentUid);
        return OpenChange.IsUnderWay ? AccountRestartBootMode.AccountTransitionBoot : AccountRestartBootMode.NormalBoot;
    }

    public static bool TargetMatches(string uid) => !string.IsNullOrEmpty(uid) && OpenChange.Target == uid;

    public static bool HasConfirmedTarget() => OpenChange.Target is not null;

    public static void Mark(AccountRestartStage stage, string reason) => OpenChange.Mark(stage, reason);

    /// <summary>Notes that the server was asked about the account just before this game began.</summary>
    public static void MarkRestoreVerifiedArmed() => OpenChange.Tell(SoFar.Stage, "was verified a moment ago");

    public static void Complete(string reason) => OpenChange.Complete(reason);

    public static void FailAndRollback(string reason) => OpenChange.GiveUp(reason);

    // Whose save counts.

    public static void ArmForceCloudPull() => OpenChange.AwaitSave();

    public static bool IsForceCloudPullPending(string currentUid) => OpenChange.AwaitsSaveOf(currentUid);

    public static void ClearForceCloudPullPending(string reason) => OpenChange.StopAwaiting(reason);

    public static void ArmLinkBootCloudOverwriteSkip(string targetUid) => LinkedSave.KeepOf(targetUid);

    public static bool IsLinkBootCloudOverwriteSkipPending(string? currentUid) => LinkedSave.IsKeptOf(currentUid);

    public static void ClearLinkBootCloudOverwriteSkip(string reason)
    {
        LinkedSave.KeepNone();
        OpenChange.Tell(AccountRestartStage.ArmRestoreCarryover, reason);
    }

    // A sign-in that was given up and has ended after all. In the game itself LateSignIns takes care of it at once.

    /// <summary>Counts the attempts to sign in, so that one that ends late is told from the newest.</summary>
    public static int NextCredentialCommitGeneration() => ++SoFar.Commit;

    /// <summary>Notes whether a late sign-in has changed the account unasked.</summary>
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
            $"[account] a late {mode} has ended: {status}, stale={isStale}, "
                + $"{DurableOutboundQueue.UidSuffix(lateUserUid)} in place of "
                + DurableOutboundQueue.UidSuffix(expectedTargetUid)
        );
        if (isStale && isOther)
            SoFar.Broken = "stale_late_completion_changed_current_user";
    }

    /// <summary>True when a late sign-in has changed the account unasked. Nobody is let into the game then.</summary>
    public static bool IsAuthStateBroken(out string reason)
    {
        reason = SoFar.Broken ?? "<none>";
        return SoFar.Broken is not null;
    }

    public static void ClearBrokenAuth() => SoFar.Broken = null;
}
