using Engine;

namespace OutGame.Auth;

/// <summary>All changes of an account, up to its end.</summary>
public sealed partial class AuthManager
{
    internal AccountRestoring Restoring => field ??= new(this);
    internal SessionRecovery Recovery => field ??= new(this);
    internal AuthRestarts Restarts => field ??= new(this);
    AccountLinking Linking => field ??= new(this);
    AccountSwapping Swapping => field ??= new(this);
    AccountDeletion Deletion => field ??= new(this);

    /// <summary>Links a login to the player's account. After a success the game has to begin anew.</summary>
    public Task<LinkResult> LinkAsync(AuthProviderType target) => Linking.Link(target);

    public Task<UnlinkResult> UnlinkAsync(AuthProviderType target) => Linking.Unlink(target);

    /// <summary>Changes to an account that exists already. After a success the game has to begin anew.</summary>
    /// <param name="fromUid">The account that plays until then.</param>
    public Task<RestoreExistingAccountOutcome> RestoreExistingAccountAsync(AuthProviderType target, string? fromUid) =>
        Restoring.Run(target, fromUid);

    /// <inheritdoc cref="RestoreExistingAccountAsync"/>
    public Task<bool> SwapToExistingAccountAsync(AuthProviderType target, string? fromUid) =>
        Swapping.Run(target, fromUid);

    // Deleting an account.

    public static bool IsSupportedDeletionRecoveryProvider(AuthProviderType provider) =>
        AccountDeletionRecoveryState.IsSupportedProvider(provider);

    /// <summary>
    /// Asks for the deletion of the account a month later. This device begins anew at once. False when the account
    /// stays.
    /// </summary>
    public Task<bool> RequestDeletionAsync() => Deletion.Ask();

    /// <summary>True when the account stays after all.</summary>
    public Task<bool> CancelDeletionAsync() => Deletion.Cancel();

    public Task<AccountDeletionRecoveryOutcome> RecoverPendingDeletionAsync(
        AccountDeletionRecoveryState.Marker marker
    ) => Deletion.Recover(marker);

    /// <summary>True when the game begins anew without the account.</summary>
    public Task<bool> KeepPendingDeletionAndContinue(AccountDeletionRecoveryState.Marker marker) =>
        Deletion.LetGo(marker);

    // Beginning the game anew.

    /// <param name="previousUidForQueueCleanup">
    /// The account that is left for good, whose waiting calls to the server are dropped. Null keeps them.
    /// </param>
    public void RestartToTitleAfterAccountChange(string? previousUidForQueueCleanup) =>
        Restarts.AfterAccountChange(previousUidForQueueCleanup);

    public void RestartToTitleKeepingSession(string reason) => AuthRestarts.FromBoot(reason);

    /// <summary>The player may come back with his login. A guest's key stays on this device.</summary>
    public Task SignOutAndReloadAsync() => Restarts.SignOut();

    public void SignOutAndReload() => SignOutAndReloadAsync().Watch("signing out");

    public Task AccountResetAsync(bool resetCloudSave, bool requireDevConfirmation) =>
        Restarts.Reset(resetCloudSave, requireDevConfirmation);

    /// <summary>Reminds a guest at a start that his heroes live on this device alone.</summary>
    public static void TryShowGuestLinkPromptAtRestart() =>
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.AppRestartedAsGuest);
}
