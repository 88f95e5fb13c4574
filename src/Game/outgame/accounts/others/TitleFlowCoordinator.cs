/*
 * Runs one automatic sign-in per BeginAsync call and translates its result into a title phase.
 * Listeners hear the phases as they come, while the caller gets the last one in the checkpoint.
 * The coordinator keeps no state between calls.
 */
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>
/// Signs in the account of this device, and tells how far that has come. This is for others who build on the game: its
/// own title goes by the <see cref="AutoSignInResult"/>.
/// </summary>
public sealed class TitleFlowCoordinator(AuthManager authManager)
{
    public event Action<TitleEntryPhase>? OnPhaseChanged;

    public async Task<TitleFlowCheckpoint> BeginAsync(bool shouldAutoSignIn)
    {
        OnPhaseChanged?.Invoke(TitleEntryPhase.WaitingForInitialization);
        // No event tells of this ending, so only the returned checkpoint carries AuthFailed.
        if (!shouldAutoSignIn)
            return new(TitleEntryPhase.AuthFailed, TermsGateDecision.Accepted, AutoSignInResult.Failed, false);
        // A device that may enter as a deferred guest skips this phase, though the sign-in below
        // is still tried.
        if (!authManager.IsDeferredGuestEntryEligibleFast())
            OnPhaseChanged?.Invoke(TitleEntryPhase.WaitingForAutoSignIn);
        AutoSignInResult result = await authManager.Automatic.TryForTitle();
        TitleEntryPhase phase = PhaseAfter(result);
        OnPhaseChanged?.Invoke(phase);
        // Skipped is handed on as DeferredGuestEntry, which agrees with the phase that PhaseAfter
        // gives for both.
        return new(
            phase,
            TermsGateDecision.Accepted,
            result == AutoSignInResult.Skipped ? AutoSignInResult.DeferredGuestEntry : result,
            false
        );
    }

    /// <summary>
    /// A new AutoSignInResult needs its own arm, since an unmatched value throws.
    /// </summary>
    static TitleEntryPhase PhaseAfter(AutoSignInResult result) =>
        result switch
        {
            AutoSignInResult.Success => TitleEntryPhase.WaitingForAuthEvents,
            AutoSignInResult.Skipped or AutoSignInResult.DeferredGuestEntry => TitleEntryPhase.DeferredGuestEntry,
            AutoSignInResult.BlockedByInitialization => TitleEntryPhase.InitializationBlocked,
            AutoSignInResult.RetryableFailure => TitleEntryPhase.AuthRecoveryPending,
            AutoSignInResult.ManualReauthRequired => TitleEntryPhase.ManualReauthRequired,
            AutoSignInResult.Failed => TitleEntryPhase.AuthFailed,
        };
}
