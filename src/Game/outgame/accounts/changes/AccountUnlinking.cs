/*
 * Asks the server to remove one login, then brings the session in memory and the saved one into
 * line with what is left. Run turns an exception from either step into an UnlinkResult that tells
 * of the failure, instead of passing it on. No OpenChange is begun here, and nothing is restarted.
 */
using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>Takes a login from the player's account. He stays in it, and the same game goes on.</summary>
sealed class AccountUnlinking(AuthManager auth, AuthProviderType target)
{
    public async Task<UnlinkResult> Run()
    {
        // Stands before LetPress(false), since this return doesn't pass through the finally that
        // lets presses in again.
        if (!AuthService.HasLogin(target))
            return Fail(UnlinkOutcome.Failed, $"Cannot unlink {target}");
        auth.LetPress(false);
        auth.Tell("account.unlinking");
        try
        {
            AuthUnlinkProviderResponse answer = (await BackendClient.Ask(TakeAway())).OrFail();
            await ForgetLogin();
            auth.Tell(answer.sessionOnly ? "account.unlinked_last" : "account.unlinked");
            return new()
            {
                Outcome = UnlinkOutcome.Success,
                Target = target,
                SessionOnly = answer.sessionOnly,
                RemainingProviderIds = answer.remainingProviderIds,
            };
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] a login could not be taken away: {problem.GetType().Name}");
            // The case is told by the message alone: "Provider Not Linked" gives NotLinked, and a
            // text without that phrase gives Failed.
            bool isNotLinked = problem.Message.Contains("not linked", StringComparison.OrdinalIgnoreCase);
            auth.Tell(isNotLinked ? "account.not_linked" : "account.unlink_failed");
            return Fail(isNotLinked ? UnlinkOutcome.NotLinked : UnlinkOutcome.Failed, problem.Message);
        }
        finally
        {
            auth.LetPress(true);
        }
    }

    async Task<AuthUnlinkProviderResponse> TakeAway()
    {
        await auth.Service.WarmUpCurrentIdTokenAsync(forceRefresh: true, timeoutSeconds: 8, "unlink_before_call");
        return await BackendClients.Auth.UnlinkProviderAsync(
            new() { unlinkedProvider = AuthService.MapFirebaseProvider(target) },
            CancellationToken.None
        );
    }

    async Task ForgetLogin()
    {
        await auth.Service.RefreshLinkedProvidersAsync();
        AuthResult? changed = await auth.Service.BuildRestoredSessionResultAsync(
            Game.Of<IdentityService>().CurrentUser
        );
        // Without a rebuilt session, the one in memory and the saved one aren't updated here, and
        // Run still reports success.
        if (changed is null)
            return;
        AuthRuntimeContext.Instance.UpdateAuth(changed);
        // Otherwise the next start would ask for a login that opens nothing any more.
        auth.PlayerData.SetAuth(changed, null);
    }

    /// <summary>
    /// SessionOnly stays false and RemainingProviderIds empty here, so they say nothing about the
    /// account unless Outcome is Success.
    /// </summary>
    UnlinkResult Fail(UnlinkOutcome outcome, string message) =>
        new()
        {
            Outcome = outcome,
            Target = target,
            ErrorMessage = message,
        };
}
