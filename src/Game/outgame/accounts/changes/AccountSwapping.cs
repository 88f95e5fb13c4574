/*
 * Signs in to another existing account at once, and only then asks the server about its status and
 * its game. Run opens the change and brackets the attempt, while Go signs in, checks, and hands
 * back a text for the player or null. A text or an exception ends the change through
 * FailAndRollback, and Recovery then gets the session remembered at the start. BeginTransition has
 * to come before SetTargetUid, since it wipes the stored target and sets whether the target's save
 * is awaited.
 */
using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Changes to another account by the short way: it is signed in first and checked afterwards. The way through
/// <see cref="AccountRestoring"/> checks it first.
/// </summary>
sealed class AccountSwapping(AuthManager auth)
{
    public async Task<bool> Run(AuthProviderType target, string? fromUid)
    {
        if (!BackendFeatureFlags.UseAccountLinking)
            return false;
        // Has to be taken before Go signs anyone else in, as both failure paths hand it to
        // Recovery.
        var before = PreviousSession.Of(AuthRuntimeContext.Instance);
        auth.LetPress(false);
        auth.Tell("account.swapping");
        try
        {
            if (!await auth.Restarts.MayLeave(fromUid))
                return false;
            AuthManager.ClearAccountBoundaryProcessCaches("swap_begin", clearRestoreVerifiedSession: true);
            // Begun only after MayLeave has agreed, so a refusal leaves no change to roll back.
            AccountRestartCoordinator.BeginTransition(
                AccountRestartFlow.SwapExistingAccount,
                fromUid,
                requiresCloudSnapshot: true
            );
            (string? status, string reason) = await Go(target, fromUid);
            if (status is null)
            {
                auth.Tell("account.swapped");
                return true;
            }
            auth.Tell(status);
            // If Go got as far as SetTargetUid, the awaited save keeps the target stored while the
            // flow is deleted. For ten minutes from the start of the change, that account still
            // counts as awaiting its save.
            AccountRestartCoordinator.FailAndRollback(reason);
            await auth.Recovery.Run(before, reason);
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] the change to another account has failed: {problem.GetType().Name}");
            bool isCanceled = problem is AuthCanceledException;
            auth.Tell(isCanceled ? "signin.cancelled" : "account.swap_failed");
            AccountRestartCoordinator.FailAndRollback(
                isCanceled ? "swap_canceled" : $"swap_exception:{problem.GetType().Name}"
            );
            await auth.Recovery.Run(before, "swap_exception");
        }
        finally
        {
            auth.LetPress(true);
        }
        return false;
    }

    /// <returns>
    /// After a failure, what the player reads and the reason for the log. After a success, the status is null.
    /// </returns>
    async Task<(string? Status, string Reason)> Go(AuthProviderType target, string? fromUid)
    {
        AuthResult result = await auth.Service.SignInWithExistingCredentialAsync(
            target,
            requireRestorableDataPreflight: false,
            expectedSourceUid: null,
            deletionRecoveryTargetUid: null
        );
        string uid = result.FirebaseUser?.UserId ?? throw new InvalidOperationException("Nobody was signed in.");
        AccountRestartCoordinator.SetTargetUid(uid);
        Task<AccountStatusGetResponse?> asked = AccountRestoring.AskStatus(uid);
        // Both run side by side, and an exception from either reaches the catch in Run.
        await Task.WhenAll(ServerSignIn.TryRegister(result), asked);
        AccountStatusGetResponse? status = await asked;
        // No answer passes here like Normal; only a status that came and differs stops the change.
        // The summary below, by contrast, has to be granted.
        if (status?.status is not (null or AccountStatusValues.Normal))
        {
            await AccountRestoring.Report(fromUid, uid);
            return ("UI_Auth_AccountUnavailable_Info", "swap_inactive_status");
        }
        ServerAnswer<RestorableAccountSummaryResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.GetRestorableAccountSummaryAsync(CancellationToken.None)
        );
        if (answer.Granted is not { } summary)
            return (AccountRestoring.NotChecked, "swap_summary_probe_failed");
        if (AccountRestoring.TextIfEmpty(summary) is { } empty)
            return (empty, "swap_no_restorable_data");
        await auth.Restoring.Enter(result, status, fromUid);
        await AccountRestoring.Report(fromUid, uid);
        return (null, "");
    }
}
