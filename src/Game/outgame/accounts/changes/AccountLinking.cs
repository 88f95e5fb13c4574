/*
 * Attaches a further login to the account that is playing, then begins the game anew under the
 * same account. Go first makes sure that game and identity service agree on the account, lets Link
 * do the linking, checks that the account is still the same, and only then tells the server and
 * stores the result on this device. Exceptions from Go are turned into a LinkResult by OutcomeOf,
 * while problems that the server reports in Report don't stop the change. The diagnostic note runs
 * beside all this and is closed either at the end of Go or in Explain.
 */
using OutGame.Backend;
using OutGame.Boot;
using static OutGame.Auth.AuthAttemptDiagnostics;

namespace OutGame.Auth;

/// <summary>Links a login to the player's account, which stays the same.</summary>
sealed class AccountLinking(AuthManager auth, AuthProviderType target)
    : AccountChange<LinkResult>(auth, AccountRestartFlow.LinkAccount, AuthRuntimeContext.Instance.FirebaseUid)
{
    /// <summary>
    /// Null when the target has no login, hence the ?. at each use. The account is passed as a
    /// function, so it can be read at a later moment than this one.
    /// </summary>
    readonly AuthAttemptDiagnostics? _note = AuthService.HasLogin(target)
        ? Begin($"{AuthService.MapFirebaseProvider(target)}_link", static () => IdentityService.LiveUid)
        : null;

    protected override string Doing => "account.linking";
    protected override LinkResult Failed => Result(LinkOutcome.Failed);
    protected override string FailedWords => "account.link_failed";
    protected override LinkResult Busy => Result(LinkOutcome.AlreadyInFlight);
    protected override bool IsLeaving => false;

    protected override async Task<AccountEnd<LinkResult>> Go()
    {
        _note?.Mark(Stage.SessionCheck);
        // The login would go to another account if the game and the identity service didn't know the same one.
        if (From is not { } uid || uid != IdentityService.LiveUid)
            throw new InvalidOperationException("Another account is signed in than the one that plays.");
        AuthResult linked = await Link();
        _note?.Mark(Stage.TokenWarmup);
        await Auth.Service.WarmUpCurrentIdTokenAsync(
            forceRefresh: true,
            timeoutSeconds: 8,
            "link_success_before_audit"
        );
        _note?.Mark(Stage.UidCheck);
        // A missing or empty id passes, and only a different one stops the change: with uid "a",
        // an id of "" goes on, while "b" throws before the server hears of the link.
        if (linked.FirebaseUser?.UserId is { Length: > 0 } after && after != uid)
            throw new InvalidOperationException($"The link has led to {DurableOutboundQueue.UidSuffix(after)}.");
        OpenChange.Aim(uid);
        _note?.Mark(Stage.ServerAudit);
        await Report(
            BackendClients.Auth.LinkProviderAsync(
                new() { linkedProvider = AuthService.MapFirebaseProvider(target) },
                CancellationToken.None
            )
        );
        // The restart forgets a consent that wasn't sent, and the player would be asked again.
        await DeferredTermsConsent.TrySubmitIfReadyAsync();
        _note?.Mark(Stage.RuntimeUpdate);
        AuthRuntimeContext.Instance.UpdateAuth(linked);
        _note?.Mark(Stage.LocalSave);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: true);
        _note?.Mark(Stage.LinkFinalize);
        LinkedSave.KeepOf(uid);
        Auth.PlayerData.SetAuth(linked, null);
        _note?.Finish(null);
        // The restart is only handed over here as a delegate, so everything that must outlast this
        // game has to be stored above.
        return BeginAnew(
            Result(LinkOutcome.Success),
            BackendEndpoints.IsElsewhere ? "account.linked" : "account.linked_here",
            static () => AuthRestarts.AfterAccountChange(null)
        );
    }

    protected override AccountEnd<LinkResult> Explain(Exception problem)
    {
        _note?.Finish(problem);
        return base.Explain(problem);
    }

    /// <summary>
    /// The exceptions that Go throws itself fall to the last case, so they end as Failed with their
    /// message.
    /// </summary>
    protected override LinkResult OutcomeOf(Exception problem) =>
        problem switch
        {
            LinkConflictException => Result(LinkOutcome.Conflict, problem.Message),
            AuthCanceledException => Result(LinkOutcome.Canceled),
            AuthCommitPendingException => Busy,
            AuthCommitTimeoutException or AuthNativeCallbackTimeoutException => Result(LinkOutcome.Timeout),
            _ => Result(LinkOutcome.Failed, problem.Message),
        };

    async Task<AuthResult> Link()
    {
        try
        {
            return await Auth.Service.LinkAsync(target, _note);
        }
        catch (LinkConflictException conflict)
        {
            await Report(
                BackendClients.Auth.ResolveLinkConflictAsync(
                    new()
                    {
                        attemptedProvider = AuthService.MapFirebaseProvider(target),
                        conflictingProviderUserId = conflict.ProviderUserId ?? "",
                    },
                    CancellationToken.None
                )
            );
            // Rethrown unchanged, so that OutcomeOf still sees a LinkConflictException and answers
            // Conflict, whether or not the report reached the server.
            throw;
        }
    }

    LinkResult Result(LinkOutcome outcome, string? message = null) =>
        new()
        {
            Outcome = outcome,
            Target = target,
            ErrorMessage = message,
        };

    /// <summary>Tells the server. A failure is noted, and changes nothing.</summary>
    async Task Report(Task told)
    {
        if ((await BackendClient.Ask(told)).Problem is { } problem)
            _note?.Warning(problem);
    }
}
