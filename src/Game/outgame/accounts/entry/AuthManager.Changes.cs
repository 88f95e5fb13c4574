using System.Runtime.ExceptionServices;
using Engine;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>
/// All changes of an account, up to its end. Each is an <see cref="AccountChange{T}"/>, which has what they have in
/// common.
/// </summary>
public sealed partial class AuthManager
{
    internal SessionRecovery Recovery => field ??= new(this);

    // After a success of the next three, the caller begins the game anew, so that he can tell the player first. Nothing
    // more is saved until then. The game's own pages leave it to AccountChange.Run.

    /// <summary>Links a login to the player's account.</summary>
    public async Task<LinkResult> LinkAsync(AuthProviderType target) =>
        (await new AccountLinking(this, target).Make()).Outcome;

    public Task<UnlinkResult> UnlinkAsync(AuthProviderType target) => new AccountUnlinking(this, target).Run();

    /// <summary>Changes to an account that exists already.</summary>
    /// <param name="fromUid">The account that plays until then.</param>
    public async Task<RestoreExistingAccountOutcome> RestoreExistingAccountAsync(
        AuthProviderType target,
        string? fromUid
    ) => (await new AccountRestoring(this, target, fromUid).Make()).Outcome;

    /// <inheritdoc cref="RestoreExistingAccountAsync"/>
    public async Task<bool> SwapToExistingAccountAsync(AuthProviderType target, string? fromUid) =>
        (await new AccountSwapping(this, target, fromUid).Make()).Outcome;

    // Deleting an account.

    public static bool IsSupportedDeletionRecoveryProvider(AuthProviderType provider) =>
        AccountDeletionRecoveryState.IsSupportedProvider(provider);

    /// <summary>
    /// Asks for the deletion of the account a month later. This device begins anew at once. False when the account
    /// stays.
    /// </summary>
    public async Task<bool> RequestDeletionAsync() =>
        (
            await new AccountDeletion(
                this,
                AuthRuntimeContext.Instance.FirebaseUid,
                previous: null,
                isRequested: false
            ).Run()
        ).Outcome;

    /// <summary>Keeps the account that is signed in. True when it stays after all.</summary>
    public async Task<bool> CancelDeletionAsync()
    {
        Tell("account.keeping");
        return IdentityService.LiveUid is { } uid && uid == AuthRuntimeContext.Uid && await AccountKeeping.Cancel(uid);
    }

    public async Task<AccountDeletionRecoveryOutcome> RecoverPendingDeletionAsync(
        AccountDeletionRecoveryState.Marker marker
    ) => (await new AccountKeeping(this, marker).Run()).Outcome;

    /// <summary>True when the game begins anew without the account.</summary>
    public async Task<bool> KeepPendingDeletionAndContinue(AccountDeletionRecoveryState.Marker marker) =>
        (await AccountDeletion.Leave(this, marker)).Outcome;

    // Beginning the game anew.

    /// <param name="previousUidForQueueCleanup">
    /// The account that is left for good, whose waiting calls to the server are dropped. Null keeps them.
    /// </param>
    public void RestartToTitleAfterAccountChange(string? previousUidForQueueCleanup) =>
        AuthRestarts.AfterAccountChange(previousUidForQueueCleanup);

    public void RestartToTitleKeepingSession(string reason) => AuthRestarts.FromBoot(reason);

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

    /// <summary>Signs out, and keeps the calls that still wait for the server.</summary>
    public void SignOut()
    {
        Leave(null);
        Tell("signin.left");
    }

    /// <summary>
    /// Signs out, and forgets all that belongs to the account alone. Its key and its save stay on this device. Whoever
    /// leaves an account comes through here.
    /// </summary>
    /// <param name="left">The account whose waiting calls to the server are dropped. Null keeps them.</param>
    internal void Leave(string? left)
    {
        // If the game is closed now, the next start must not lead a new player into this camp.
        StartScene.AskFirst();
        Service.SignOut();
        PlayerData.ClearLocalCache(saveImmediately: false);
        Game.Of<KeyValueStore>().Delete(BackendEtagCache.Key);
        ClearSkipAutoSignInOnceFlag();
        ClearManualReauthRequired();
        AccountScopedCacheCoordinator.ClearAll();
        AccountScopedCacheCoordinator.ClearDurableQueueForUid(left);
    }

    /// <summary>Reminds a guest at a start that his heroes live on this device alone.</summary>
    public static void TryShowGuestLinkPromptAtRestart() =>
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.AppRestartedAsGuest);
}
