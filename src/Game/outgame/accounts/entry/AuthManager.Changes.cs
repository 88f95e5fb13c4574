using Engine;

namespace OutGame.Auth;

/// <summary>The doors to all that changes an account. Whoever asks for two at once gets one.</summary>
public sealed partial class AuthManager
{
    internal AccountRestoring Restoring => field ??= new(this);
    internal SessionRecovery Recovery => field ??= new(this);
    internal AuthRestarts Restarts => field ??= new(this);
    AccountLinking Linking => field ??= new(this);
    AccountSwapping Swapping => field ??= new(this);
    AccountDeletion Deletion => field ??= new(this);

    /// <summary>
    /// From then on that login opens the account of whoever plays. After a success the game has to begin anew.
    /// </summary>
    public Task<LinkResult> LinkAsync(AuthProviderType target) => Linking.Link(target);

    public Task<UnlinkResult> UnlinkAsync(AuthProviderType target) => Linking.Unlink(target);

    /// <summary>To an account that exists already. After a success the game has to begin anew.</summary>
    /// <param name="fromUid">Who plays until then.</param>
    public Task<RestoreExistingAccountOutcome> RestoreExistingAccountAsync(AuthProviderType target, string? fromUid) =>
        Restoring.Run(target, fromUid);

    /// <inheritdoc cref="RestoreExistingAccountAsync"/>
    public Task<bool> SwapToExistingAccountAsync(AuthProviderType target, string? fromUid) =>
        Swapping.Run(target, fromUid);

    // The end of an account.

    public static bool IsSupportedDeletionRecoveryProvider(AuthProviderType provider) =>
        AccountDeletionRecoveryState.IsSupportedProvider(provider);

    /// <summary>The account goes in a month, and this device begins anew. False when it stays.</summary>
    public Task<bool> RequestDeletionAsync() => Deletion.Ask();

    /// <summary>True when it stays after all.</summary>
    public Task<bool> CancelDeletionAsync() => Deletion.Cancel();

    public Task<AccountDeletionRecoveryOutcome> RecoverPendingDeletionAsync(
        AccountDeletionRecoveryState.Marker marker
    ) => Deletion.Recover(marker);

    /// <summary>True when the game begins anew without it.</summary>
    public Task<bool> KeepPendingDeletionAndContinue(AccountDeletionRecoveryState.Marker marker) =>
        Deletion.LetGo(marker);

    // A game that begins anew.

    /// <param name="previousUidForQueueCleanup">Whoever is left for good; null when the same one goes on.</param>
    public void RestartToTitleAfterAccountChange(string? previousUidForQueueCleanup) =>
        Restarts.AfterAccountChange(previousUidForQueueCleanup);

    public void RestartToTitleKeepingSession(string reason) => AuthRestarts.FromBoot(reason);

    /// <summary>He may come back with his login. A guest's key stays on this device.</summary>
    public Task SignOutAndReloadAsync() => Restarts.SignOut();

    public void SignOutAndReload() => SignOutAndReloadAsync().Watch("signing out");

    public Task AccountResetAsync(bool resetCloudSave, bool requireDevConfirmation) =>
        Restarts.Reset(resetCloudSave, requireDevConfirmation);

    /// <summary>A guest may not know yet that his heroes live on this device alone.</summary>
    public static void TryShowGuestLinkPromptAtRestart() =>
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.AppRestartedAsGuest);
}
