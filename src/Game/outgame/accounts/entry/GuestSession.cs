using Engine;
using OutGame.Analytics;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>Makes an account for a guest who plays already. He is asked nothing and waits for nothing.</summary>
sealed class GuestSession(AuthManager auth)
{
    /// <summary>The telemetry is told after this many failed tries. The tries go on.</summary>
    const int ReportedTries = 3;
    static readonly IReadOnlyList<int> _waitSeconds = [2, 2, 2, 4, 8, 30, 60];

    Task<bool>? _attempt;

    public bool IsFirstStart =>
        !SignInMarks.IsSet(SignInMarks.MustProve)
        && !SignInMarks.IsSet(SignInMarks.SkipOnce)
        && auth.Known is null
        && Game.Of<IdentityService>().CurrentUser is null
        && !AccountDeletionRecoveryState.TryLoad(out _);

    /// <summary>
    /// False when this device remembers an account, or is changing to one. A new one must not replace it.
    /// </summary>
    bool MayMakeAccount =>
        auth.Known is null && !SignInMarks.IsSet(SignInMarks.MustProve) && OpenChange.LeadsTo is null;

    public Task<bool> Ensure()
    {
        if (_attempt is not { IsCompleted: false })
            _attempt = TryOnce();
        return _attempt;
    }

    public async Task Begin()
    {
        Clock clock = Game.Current.Clock;
        TimeSpan begun = clock.SinceStart;
        int tries = 0;
        while (!auth.IsServerSessionReady)
        {
            tries++;
            if (await Ensure())
                break;
            await Task.Delay(TimeSpan.FromSeconds(_waitSeconds[Math.Min(tries, _waitSeconds.Count) - 1]), clock);
            if (tries == ReportedTries && !auth.IsServerSessionReady)
                Report(false, "max_attempts_failed");
        }
        Report(true, tries == 0 ? "already_ready" : "session_ready");

        void Report(bool isDone, string reason) =>
            StartupRetryTelemetry.GuestAuthBackgroundResult(
                isDone,
                tries,
                (long)(clock.SinceStart - begun).TotalMilliseconds,
                reason
            );
    }

    async Task<bool> TryOnce()
    {
        await Game.Own<ChangeLock>().WaitForEnd();
        if (auth.IsServerSessionReady)
            return true;
        if (AuthService.HasPendingCredentialCommit)
            return false;
        try
        {
            AuthResult? guest = await auth.Service.TryRestoreCurrentFirebaseUserAsync();
            if (guest is null && MayMakeAccount)
                guest = await auth.Service.SignInAsync(AuthProviderType.Guest, null);
            // An account with a login doesn't belong to a guest.
            if (guest is not { Provider: AuthProviderType.Guest })
                return false;
            await auth.Finalization.Run(new(guest, IsAuto: true) { IsOfPlayingGuest = true });
            return auth.IsServerSessionReady;
        }
        catch (Exception problem) when (IsConnectionProblem(problem))
        {
            Log.Warning($"[DEFERRED-GUEST] no account yet: {problem.GetType().Name}: {problem.Message}");
            return false;
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            // A later try may still work, but the connection isn't to blame.
            Log.Error("[DEFERRED-GUEST] no account yet", problem);
            return false;
        }
    }

    static bool IsConnectionProblem(Exception problem) =>
        problem
            is BackendCallException
                or BackendApiException
                or AuthCommitTimeoutException
                or AuthCommitPendingException;
}
