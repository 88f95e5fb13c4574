using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Tells the log how far a change of the account has come. The game decides nothing by these stages, so a new way to
/// change the account may leave out any of them.
/// </summary>
public static partial class AccountRestartCoordinator
{
    public static int CurrentAttemptId => State.Attempt;
    public static AccountRestartStage CurrentStage => State.Stage;

    public static void Mark(AccountRestartStage stage, string reason)
    {
        State.Stage = stage;
        Tell(stage, reason);
    }

    /// <summary>Notes that the server was asked about the account just before this game began.</summary>
    public static void MarkRestoreVerifiedArmed() => Tell(State.Stage, "was verified a moment ago");

    static void NoteBegin(string? from)
    {
        State.Attempt++;
        State.From = from;
        State.Terminal = AccountRestartTerminal.None;
        Mark(AccountRestartStage.PreparingBoundary, "begins");
    }

    static void NoteEnd(AccountRestartTerminal how)
    {
        State.Terminal = how;
        State.Stage = AccountRestartStage.Idle;
    }

    static void Tell(AccountRestartStage stage, string reason) =>
        Log.Info(
            $"[account] change {State.Attempt}, {State.Flow} from {Suffix(State.From)} to {Suffix(State.Target)}: "
                + $"{stage}, {reason}"
        );

    static string Suffix(string? uid) => string.IsNullOrEmpty(uid) ? None : DurableOutboundQueue.UidSuffix(uid);
}
