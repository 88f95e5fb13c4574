using OutGame.Auth;

namespace OutGame.Analytics;

/// <summary>What the player waits for, and what went wrong then.</summary>
public static partial class RetentionTelemetry
{
    const int MostOfCode = 40;

    /// <param name="action">One of <see cref="RtAction"/>.</param>
    /// <param name="surface">One of <see cref="RtSurface"/>.</param>
    /// <param name="opId">The id of the action for which the player waits, if there is one.</param>
    /// <param name="retryNo">0 for the first time.</param>
    public static RtWait? BeginWait(string action, string surface, string? opId, int retryNo) =>
        Guard(() => Core.BeginWait(action, surface, opId, retryNo), nameof(BeginWait), fallback: null);

    /// <param name="result">One of <see cref="RtWaitResult"/>. A wait ends once.</param>
    public static void EndWait(RtWait? wait, string result, string? errorCode)
    {
        if (wait is not null)
            Guard(() => Core.EndWait(wait, result, errorCode), nameof(EndWait));
    }

    public static void OnSignInStarted(bool isAuto) =>
        Guard(
            () =>
            {
                EndWait(State.LoginWait, RtWaitResult.Unobserved, errorCode: null);
                Core.SetSurface(RtSurface.Login);
                State.LoginWait = Core.BeginWait(RtAction.Login, RtSurface.Login, opId: null, retryNo: isAuto ? 0 : 1);
            },
            nameof(OnSignInStarted)
        );

    public static void OnSignInSucceeded() =>
        Guard(
            static () =>
            {
                EndWait(State.LoginWait, RtWaitResult.Success, errorCode: null);
                State.LoginWait = null;
                if (GameManager.Instance.CurrentState == GameManager.GameState.Camp || State.CampLoadWait is not null)
                    return;
                State.CampLoadWait = Core.BeginWait(RtAction.CampLoad, RtSurface.Title, opId: null, retryNo: 0);
            },
            nameof(OnSignInSucceeded)
        );

    public static void OnSignInFailed(string errorReason)
    {
        EndWait(State.LoginWait, RtWaitResult.Fail, NormalizeErrorCode(errorReason));
        State.LoginWait = null;
    }

    public static RtWait? OnAccountRestoreStarted() =>
        BeginWait(RtAction.AccountRestore, RtSurface.Login, opId: null, retryNo: 0);

    /// <param name="outcomeName">One of <see cref="RestoreExistingAccountOutcome"/>.</param>
    public static void OnAccountRestoreEnded(RtWait? wait, string outcomeName)
    {
        string result = outcomeName switch
        {
            nameof(RestoreExistingAccountOutcome.Success) or nameof(RestoreExistingAccountOutcome.SameAccountNoop) =>
                RtWaitResult.Success,
            nameof(RestoreExistingAccountOutcome.Timeout) => RtWaitResult.Timeout,
            nameof(RestoreExistingAccountOutcome.Canceled) => RtWaitResult.Cancel,
            _ => RtWaitResult.Fail,
        };
        EndWait(wait, result, result == RtWaitResult.Success ? null : outcomeName);
    }

    /// <summary>The result of a run is being confirmed, and the player can do nothing else.</summary>
    public static void OnRunSettleWaitStarted() =>
        Guard(
            static () =>
            {
                EndWait(State.SettleWait, RtWaitResult.Unobserved, errorCode: null);
                State.SettleWait = Core.BeginWait(RtAction.RunSettle, RtSurface.Result, opId: null, retryNo: 0);
            },
            nameof(OnRunSettleWaitStarted)
        );

    public static void OnRunSettleWaitEnded(bool ok, string? errorCode)
    {
        EndWait(
            State.SettleWait,
            ok ? RtWaitResult.Success : RtWaitResult.Fail,
            ok ? null : NormalizeErrorCode(errorCode)
        );
        State.SettleWait = null;
    }

    /// <summary>Turns the message of an error into one of a few short codes.</summary>
    public static string? NormalizeErrorCode(string? raw)
    {
        if (string.IsNullOrEmpty(raw))
            return null;
        string text = raw.Trim();
        if (text.StartsWith("ERR_", StringComparison.Ordinal) && text.Length <= MostOfCode && !text.Contains(' '))
            return text;
        return Has("timeout") ? AnalyticsErrorReason.NetworkTimeout
            : Has("network") || Has("offline") || Has("unreachable") ? AnalyticsErrorReason.NetworkError
            : Has("cancel") ? AnalyticsErrorReason.AuthCanceled
            : Has("5xx") || Has("server") ? AnalyticsErrorReason.ServerError
            : AnalyticsErrorReason.Unknown;

        bool Has(string word) => text.Contains(word, StringComparison.OrdinalIgnoreCase);
    }
}
