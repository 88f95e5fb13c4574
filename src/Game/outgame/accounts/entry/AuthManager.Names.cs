using System.Runtime.ExceptionServices;
using Engine;

namespace OutGame.Auth;

/// <summary>
/// Members that nobody calls but others who build on this game, and its own tools for developers. Each leads to the
/// class that does it: code of the game asks that class.
/// </summary>
public sealed partial class AuthManager
{
    /// <summary>Nothing reads it: after a sign-in the player goes on at once.</summary>
    public float successVisualDelay;

    public float SuccessVisualDelay => Math.Max(0, successVisualDelay);

    // Signing in.

    /// <summary>Signs in without a press. Calls at the same time share one try.</summary>
    public Task<AutoSignInResult> TryAutoSignInAsync() => Automatic.Try();

    /// <summary>The last try has found out that this device has lost the account's key.</summary>
    public bool IsLoginLost => Automatic.IsLoginLost;

    /// <summary>True when the server knows the guest. Calls at the same time share one try.</summary>
    public Task<bool> TryEnsureGuestSessionAsync() => Guest.Ensure();

    /// <summary>Signs in with a login that the player has chosen.</summary>
    public async Task<bool> ManualSignInAsync(AuthProviderType provider, string? debugId) =>
        await TryManualSignInWithOutcomeAsync(provider, debugId, isAuto: false) == ManualSignInOutcome.Success;

    /// <inheritdoc cref="ManualSignInAsync"/>
    public async Task<ManualSignInOutcome> TryManualSignInWithOutcomeAsync(
        AuthProviderType provider,
        string? debugId,
        bool isAuto
    ) => (await Manual.Try(provider, debugId, isAuto)).Outcome;

    /// <summary>
    /// True when this device remembers an account with a login, by which the player can prove that it is his.
    /// </summary>
    public bool CanReauthenticateKnownAccount => Manual.IsKnown;

    /// <summary>Signs in to the remembered account, and to no other one.</summary>
    public async Task<ManualSignInOutcome> ReauthenticateKnownAccountAsync() => (await Manual.TryAgain()).Outcome;

    public static void SetSkipAutoSignInOnceFlag() => SignInMarks.Set(SignInMarks.SkipOnce);

    public static void ClearSkipAutoSignInOnceFlag() => SignInMarks.Take(SignInMarks.SkipOnce);

    public static bool IsManualReauthRequired() => SignInMarks.IsSet(SignInMarks.MustProve);

    public static void ClearManualReauthRequired() => SignInMarks.Take(SignInMarks.MustProve);

    // After a success of the next three, the caller begins the game anew, so that he can tell the player first. Nothing
    // more is saved until then. The game's own pages leave it to AccountChange.Run.

    /// <summary>Links a login to the player's account.</summary>
    public async Task<LinkResult> LinkAsync(AuthProviderType target) =>
        (await new AccountLinking(this, target).Make()).Outcome;

    /// <summary>Changes to an account that exists already.</summary>
    /// <param name="fromUid">The account that plays until then.</param>
    public async Task<RestoreExistingAccountOutcome> RestoreExistingAccountAsync(
        AuthProviderType target,
        string? fromUid
    )
    {
        AccountEnd<RestoreExistingAccountOutcome> end = await new AccountRestoring(this, target, fromUid).Make();
        // The caller doesn't do it after a failure.
        if (end.Outcome == RestoreExistingAccountOutcome.Failed)
            end.Restart?.Invoke();
        return end.Outcome;
    }

    /// <inheritdoc cref="RestoreExistingAccountAsync"/>
    public async Task<bool> SwapToExistingAccountAsync(AuthProviderType target, string? fromUid) =>
        (await new AccountSwapping(this, target, fromUid).Make()).Outcome;

    // Other changes of the account.

    public Task<UnlinkResult> UnlinkAsync(AuthProviderType target) => new AccountUnlinking(this, target).Run();

    public static bool IsSupportedDeletionRecoveryProvider(AuthProviderType provider) =>
        AccountDeletionRecoveryState.IsSupportedProvider(provider);

    public async Task<AccountDeletionRecoveryOutcome> RecoverPendingDeletionAsync(
        AccountDeletionRecoveryState.Marker marker
    ) => (await new AccountKeeping(this, marker).Run()).Outcome;

    /// <summary>True when the game begins anew without the account.</summary>
    public async Task<bool> KeepPendingDeletionAndContinue(AccountDeletionRecoveryState.Marker marker) =>
        (await AccountDeletion.Leave(this, marker)).Outcome;

    /// <summary>The player may come back with his login. A guest's key stays on this device.</summary>
    /// <remarks>Whoever waits for it hears of a failure, which the player has read by then.</remarks>
    public async Task SignOutAndReloadAsync()
    {
        AccountSigningOut leaving = new(this);
        await leaving.Run();
        if (leaving.Problem is { } problem)
            ExceptionDispatchInfo.Throw(problem);
    }

    public void SignOutAndReload() => SignOutAndReloadAsync().Watch("signing out");

    /// <exception cref="InvalidOperationException">The player has to be a developer, and isn't.</exception>
    /// <inheritdoc cref="AccountResetting"/>
    public Task AccountResetAsync(bool resetCloudSave, bool requireDevConfirmation) =>
        requireDevConfirmation && !ReleaseChannelGate.AllowCheatMenu()
            ? throw new InvalidOperationException(
                "AccountResetAsync is dev/admin only. Use RequestDeletionAsync for end-user grace flow."
            )
            : new AccountResetting(this, resetCloudSave).Run();

    // Beginning the game anew.

    /// <param name="previousUidForQueueCleanup">
    /// The account that is left for good, whose waiting calls to the server are dropped. Null keeps them.
    /// </param>
    public void RestartToTitleAfterAccountChange(string? previousUidForQueueCleanup) =>
        AuthRestarts.AfterAccountChange(previousUidForQueueCleanup);

    public void RestartToTitleKeepingSession(string reason) => AuthRestarts.FromBoot(reason);

    /// <summary>Reminds a guest at a start that his heroes live on this device alone.</summary>
    public static void TryShowGuestLinkPromptAtRestart() =>
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.AppRestartedAsGuest);
}
