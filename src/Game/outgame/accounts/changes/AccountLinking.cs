using Engine;
using OutGame.Backend;
using OutGame.Boot;
using static OutGame.Auth.AuthAttemptDiagnostics;

namespace OutGame.Auth;

/// <summary>Links a login to the player's account, or takes it away. The account stays the same.</summary>
sealed class AccountLinking(AuthManager auth)
{
    public async Task<LinkResult> Link(AuthProviderType target)
    {
        if (!BackendFeatureFlags.UseAccountLinking)
            return End(target, LinkOutcome.Failed, "AccountLinking disabled (BackendFeatureFlags)");
        if (AuthService.HasPendingCredentialCommit || !AuthManager.TryBeginAccountChange())
            return End(target, LinkOutcome.AlreadyInFlight);
        AuthAttemptDiagnostics? note = AuthService.HasLogin(target)
            ? Begin($"{AuthService.MapFirebaseProvider(target)}_link", static () => IdentityService.LiveUid)
            : null;
        Exception? failure = null;
        try
        {
            note?.Mark(Stage.SessionCheck);
            string? live = IdentityService.LiveUid;
            string? source = AuthRuntimeContext.ExistingInstance is { } playing ? playing.FirebaseUid : live;
            // The login would go to another account if the game and the identity service didn't know the same one.
            if (source is null || source != live)
                return End(target, LinkOutcome.Failed);
            var before = PreviousSession.Of(AuthRuntimeContext.Instance);
            note?.Mark(Stage.TransitionBegin);
            AuthManager.ClearAccountBoundaryProcessCaches("link_begin", clearRestoreVerifiedSession: true);
            AccountRestartCoordinator.BeginTransition(
                AccountRestartFlow.LinkAccount,
                source,
                requiresCloudSnapshot: false
            );
            auth.LetPress(false);
            auth.Tell("account.linking");
            if (await Link(target, source, note))
                return End(target, LinkOutcome.Success);
            AccountRestartCoordinator.FailAndRollback("link_uid_changed");
            await auth.Recovery.Run(before with { Uid = source }, "link_uid_changed");
            auth.Tell("account.link_failed");
            return End(target, LinkOutcome.Failed, "Link changed Firebase UID (expected same anonymous UID)");
        }
        catch (Exception problem)
        {
            failure = problem;
            return await Explain(problem, target);
        }
        finally
        {
            note?.Finish(failure);
            auth.LetPress(true);
            AuthManager.EndAccountChange();
        }
    }

    public async Task<UnlinkResult> Unlink(AuthProviderType target)
    {
        if (!BackendFeatureFlags.UseAccountLinking)
            return End(target, UnlinkOutcome.Failed, "AccountLinking disabled (BackendFeatureFlags)");
        if (!AuthService.HasLogin(target))
            return End(target, UnlinkOutcome.Failed, $"Cannot unlink {target}");
        auth.LetPress(false);
        auth.Tell("account.unlinking");
        try
        {
            AuthUnlinkProviderResponse answer = (await BackendClient.Ask(TakeAway(target))).OrFail();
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
            return Fail(target, problem);
        }
        finally
        {
            auth.LetPress(true);
        }
    }

    static LinkResult End(AuthProviderType target, LinkOutcome outcome, string? message = null) =>
        new()
        {
            Outcome = outcome,
            Target = target,
            ErrorMessage = message,
        };

    /// <summary>False when another account is signed in afterwards.</summary>
    async Task<bool> Link(AuthProviderType target, string source, AuthAttemptDiagnostics? note)
    {
        AuthResult linked = await auth.Service.LinkAsync(target, note);
        note?.Mark(Stage.TokenWarmup);
        await auth.Service.WarmUpCurrentIdTokenAsync(
            forceRefresh: true,
            timeoutSeconds: 8,
            "link_success_before_audit"
        );
        note?.Mark(Stage.UidCheck);
        if (linked.FirebaseUser?.UserId is { Length: > 0 } after && after != source)
        {
            Log.Warning(
                $"[account] the link of {DurableOutboundQueue.UidSuffix(source)} has led to "
                    + $"{DurableOutboundQueue.UidSuffix(after)}"
            );
            return false;
        }
        AccountRestartCoordinator.SetTargetUid(source);
        note?.Mark(Stage.ServerAudit);
        await Report(
            BackendClients.Auth.LinkProviderAsync(
                new() { linkedProvider = AuthService.MapFirebaseProvider(target) },
                CancellationToken.None
            ),
            note
        );
        // The restart forgets a consent that wasn't sent, and the player would be asked again.
        await DeferredTermsConsent.TrySubmitIfReadyAsync();
        note?.Mark(Stage.RuntimeUpdate);
        AuthRuntimeContext.Instance.UpdateAuth(linked);
        note?.Mark(Stage.LocalSave);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: true);
        note?.Mark(Stage.LinkFinalize);
        AccountRestartCoordinator.ArmLinkBootCloudOverwriteSkip(source);
        auth.PlayerData.SetAuth(linked, null);
        auth.Tell("account.linked");
        return true;
    }

    async Task<LinkResult> Explain(Exception problem, AuthProviderType target)
    {
        Log.Warning($"[account] no login was linked: {problem.GetType().Name}");
        if (problem is LinkConflictException conflict)
            await Report(
                BackendClients.Auth.ResolveLinkConflictAsync(
                    new()
                    {
                        attemptedProvider = AuthService.MapFirebaseProvider(target),
                        conflictingProviderUserId = conflict.ProviderUserId ?? "",
                    },
                    CancellationToken.None
                ),
                null
            );
        (string reason, string told, LinkOutcome outcome) = problem switch
        {
            LinkConflictException => ("link_conflict", "account.link_taken", LinkOutcome.Conflict),
            AuthCanceledException => ("link_canceled", "signin.cancelled", LinkOutcome.Canceled),
            AuthCommitPendingException => (
                "link_commit_pending",
                "UI_Auth_RequestAlreadyInFlight_Info",
                LinkOutcome.AlreadyInFlight
            ),
            AuthCommitTimeoutException or AuthNativeCallbackTimeoutException => (
                "link_timeout",
                "UI_Auth_RequestDelayed_Info",
                LinkOutcome.Timeout
            ),
            _ => ($"link_exception:{problem.GetType().Name}", "account.link_failed", LinkOutcome.Failed),
        };
        AccountRestartCoordinator.FailAndRollback(reason);
        auth.Tell(told);
        return End(target, outcome, outcome is LinkOutcome.Conflict or LinkOutcome.Failed ? problem.Message : null);
    }

    async Task<AuthUnlinkProviderResponse> TakeAway(AuthProviderType target)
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
        if (changed is null)
            return;
        AuthRuntimeContext.Instance.UpdateAuth(changed);
        // Otherwise the next start would ask for a login that opens nothing any more.
        auth.PlayerData.SetAuth(changed, null);
    }

    UnlinkResult Fail(AuthProviderType target, Exception problem)
    {
        bool isNotLinked = problem.Message.Contains("not linked", StringComparison.OrdinalIgnoreCase);
        Log.Warning($"[account] a login could not be taken away: {problem.GetType().Name}");
        auth.Tell(isNotLinked ? "account.not_linked" : "account.unlink_failed");
        return End(target, isNotLinked ? UnlinkOutcome.NotLinked : UnlinkOutcome.Failed, problem.Message);
    }

    static UnlinkResult End(AuthProviderType target, UnlinkOutcome outcome, string message) =>
        new()
        {
            Outcome = outcome,
            Target = target,
            ErrorMessage = message,
        };

    /// <summary>Tells the server. A failure is noted, and changes nothing.</summary>
    static async Task Report(Task told, AuthAttemptDiagnostics? note)
    {
        Exception? problem = (await BackendClient.Ask(told)).Problem;
        if (problem is not null)
            note?.Warning(problem);
    }
}
