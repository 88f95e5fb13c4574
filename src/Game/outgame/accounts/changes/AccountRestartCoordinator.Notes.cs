using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>How far a change of the account has come.</summary>
public enum AccountRestartStage
{
    Idle = 0,
    PreparingBoundary = 1,
    CredentialCommit = 2,
    ProbeTarget = 3,
    PersistTarget = 4,
    ArmRestoreCarryover = 5,
    PrepareCleanRestart = 6,
    ClearRuntime = 7,
    LoadBoot = 8,
    AutoRestoreVerifiedSession = 9,
    PullCloudRequired = 10,
    EnterGame = 11,
    Completed = 12,
    FailedRollback = 13,
}

public enum AccountRestartTerminal
{
    None = 0,
    Completed = 1,
    FailedRollback = 2,
}

/// <summary>
/// Tells the log how far a change of the account has come. The game decides nothing by these stages, so a new way to
/// change the account may leave out any of them.
/// </summary>
public static partial class AccountRestartCoordinator
{
    public static int CurrentAttemptId => SoFar.Attempt;
    public static AccountRestartStage CurrentStage => SoFar.Stage;

    public static void Mark(AccountRestartStage stage, string reason)
    {
        SoFar.Stage = stage;
        Tell(stage, reason);
    }

    /// <summary>Notes that the server was asked about the account just before this game began.</summary>
    public static void MarkRestoreVerifiedArmed() => Tell(SoFar.Stage, "was verified a moment ago");

    static void NoteBegin(string? from)
    {
        SoFar.Attempt++;
        SoFar.From = from;
        SoFar.Terminal = AccountRestartTerminal.None;
        Mark(AccountRestartStage.PreparingBoundary, "begins");
    }

    static void NoteEnd(AccountRestartTerminal how)
    {
        SoFar.Terminal = how;
        SoFar.Stage = AccountRestartStage.Idle;
    }

    static void Tell(AccountRestartStage stage, string reason) =>
        Log.Info(
            $"[account] change {SoFar.Attempt}, {CurrentFlow} from {Suffix(SoFar.From)} to {Suffix(ActiveTargetUid)}: "
                + $"{stage}, {reason}"
        );

    static string Suffix(string? uid) => string.IsNullOrEmpty(uid) ? None : DurableOutboundQueue.UidSuffix(uid);
}
