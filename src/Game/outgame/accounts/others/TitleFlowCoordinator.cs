using Engine;
using OutGame.Analytics;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>Finds out who plays. It shows nothing, and leaves to the title what follows.</summary>
public sealed class TitleFlowCoordinator(AuthManager authManager)
{
    const int PatienceSeconds = 30;

    /// <summary>A sign-in that took too long. It goes on, and the next try waits for it.</summary>
    Task<AutoSignInResult>? _pending;

    public event Action<TitleEntryPhase>? OnPhaseChanged;

    public async Task<TitleFlowCheckpoint> BeginAsync(bool shouldAutoSignIn)
    {
        OnPhaseChanged?.Invoke(TitleEntryPhase.WaitingForInitialization);
        if (!shouldAutoSignIn)
            return new(TitleEntryPhase.AuthFailed, TermsGateDecision.Accepted, AutoSignInResult.Failed, false);
        if (authManager.IsDeferredGuestEntryEligibleFast())
            return Reach(TitleEntryPhase.DeferredGuestEntry, AutoSignInResult.DeferredGuestEntry);
        OnPhaseChanged?.Invoke(TitleEntryPhase.WaitingForAutoSignIn);
        _pending ??= authManager.TryAutoSignInAsync();
        Task<AutoSignInResult> signIn = _pending;
        Task limit = Task.Delay(TimeSpan.FromSeconds(PatienceSeconds), Game.Current.Clock);
        Task first = await Task.WhenAny(signIn, limit);
        if (first == limit)
        {
            StartupRetryTelemetry.AuthTimeout("auto_signin_watchdog", "auto", PatienceSeconds * 1000, null);
            return Reach(TitleEntryPhase.AuthRecoveryPending, AutoSignInResult.RetryableFailure);
        }
        // The next try begins anew, or it would get the same failure again.
        _pending = null;
        AutoSignInResult result;
        try
        {
            result = await signIn;
        }
        catch (Exception problem)
        {
            Log.Warning($"[title] nobody could be signed in: {problem.GetType().Name}: {problem.Message}");
            result = AutoSignInResult.Failed;
        }
#pragma warning disable CS8524 // Every result has a name, and the compiler asks here for a new one.
        return result switch
        {
            AutoSignInResult.Success => Reach(TitleEntryPhase.WaitingForAuthEvents, result),
            AutoSignInResult.Skipped or AutoSignInResult.DeferredGuestEntry => Reach(
                TitleEntryPhase.DeferredGuestEntry,
                AutoSignInResult.DeferredGuestEntry
            ),
            AutoSignInResult.BlockedByInitialization => Reach(TitleEntryPhase.InitializationBlocked, result),
            AutoSignInResult.RetryableFailure => Reach(TitleEntryPhase.AuthRecoveryPending, result),
            AutoSignInResult.ManualReauthRequired => Reach(TitleEntryPhase.ManualReauthRequired, result),
            AutoSignInResult.Failed => Reach(TitleEntryPhase.AuthFailed, result),
        };
#pragma warning restore CS8524
    }

    /// <summary>Waits for a sign-in that took too long. False if there is none, or if it fails after all.</summary>
    internal async Task<bool> SucceedsLate()
    {
        if (_pending is not { } late)
            return false;
        await Task.WhenAny(late);
        return late is { IsCompletedSuccessfully: true, Result: AutoSignInResult.Success };
    }

    TitleFlowCheckpoint Reach(TitleEntryPhase phase, AutoSignInResult result)
    {
        OnPhaseChanged?.Invoke(phase);
        return new(phase, TermsGateDecision.Accepted, result, false);
    }
}
