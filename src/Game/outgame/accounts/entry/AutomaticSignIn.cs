using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Analytics;

namespace OutGame.Auth;

/// <summary>
/// Signs in the account that has played here before, without a press. If its key is lost, no new account takes its
/// place, since the player would find an empty one.
/// </summary>
sealed class AutomaticSignIn(AuthManager auth)
{
    Task<AutoSignInResult>? _attempt;

    /// <summary>The telemetry was told whether an earlier start has ended in the middle of its sign-in.</summary>
    bool _isEarlierStartReported;

    /// <summary>This device knows the account and has lost its key. No other try would bring it back.</summary>
    public bool IsLoginLost { get; private set; }

    [MemberNotNullWhen(true, nameof(_attempt))]
    public bool IsUnderWay => _attempt is { IsCompleted: false };

    /// <summary>Calls at the same time share one try.</summary>
    public Task<AutoSignInResult> Try()
    {
        if (!IsUnderWay)
            _attempt = TryOnce();
        return _attempt;
    }

    /// <summary>
    /// Like <see cref="Try"/>, for whoever would try again after a failure: with a lost key, that is up to the player.
    /// </summary>
    public async Task<AutoSignInResult> TryOrAsk()
    {
        AutoSignInResult result = await Try();
        return IsLoginLost ? AutoSignInResult.ManualReauthRequired : result;
    }

    /// <summary>
    /// Tries it while the player looks at the title. A sign-in that takes too long goes on, and the next call waits for
    /// the same one. Never fails.
    /// </summary>
    public async Task<AutoSignInResult> TryForTitle()
    {
        const int PatienceSeconds = 30;
        if (auth.Guest.IsFirstStart)
            return AutoSignInResult.DeferredGuestEntry;
        try
        {
            return await TryOrAsk().WaitAsync(TimeSpan.FromSeconds(PatienceSeconds), Game.Current.Clock);
        }
        catch (TimeoutException)
        {
            StartupRetryTelemetry.AuthTimeout("auto_signin_watchdog", "auto", PatienceSeconds * 1000, null);
            return AutoSignInResult.RetryableFailure;
        }
        catch (Exception problem)
        {
            Log.Warning($"[auth] nobody could be signed in: {problem.GetType().Name}: {problem.Message}");
            return AutoSignInResult.Failed;
        }
    }

    async Task<AutoSignInResult> TryOnce()
    {
        await Game.Own<ChangeLock>().WaitForEnd();
        IsLoginLost = false;
        if (!_isEarlierStartReported)
            StartupRetryTelemetry.ReportPreviousAuthAbandonedIfAny();
        _isEarlierStartReported = true;
        StartupRetryTelemetry.MarkAuthStagePending("auto_signin");
        if (SignInMarks.Take(SignInMarks.SkipOnce))
            return AutoSignInResult.Skipped;
        auth.RaiseSignInStarted(isAuto: true);
        // The live account can be signed in with the key on this device. The known one is only remembered, and may have
        // lost its key.
        AuthResult? live = await auth.Service.TryRestoreCurrentFirebaseUserAsync();
        AuthResult? known = auth.Known;
        OpenChange.ForgetStray(live?.FirebaseUser?.UserId);
        if ((live ?? known) is { } returning)
            SignInEvents.TellAttempt(returning.Provider, isAuto: true);
        string? remembered = auth.PlayerData.CachedFirebaseUid;
        bool isRememberedOne = live is not null && (remembered is null || remembered == live.FirebaseUser?.UserId);
        if (SignInMarks.IsSet(SignInMarks.MustProve) && !isRememberedOne)
            return AutoSignInResult.ManualReauthRequired;
        if (live is not null)
            return await GoOn(live);
        if (known is null)
            return AutoSignInResult.DeferredGuestEntry;
        auth.LetPress(false);
        AutoSignInResult result = AuthService.HasLogin(known.Provider)
            ? AutoSignInResult.ManualReauthRequired
            : await BringBack(known);
        auth.LetPress(true);
        return result;
    }

    async Task<AutoSignInResult> GoOn(AuthResult live)
    {
        auth.LetPress(false);
        auth.Tell("signin.preparing");
        AutoSignInResult result;
        try
        {
            result = (await auth.Finalization.Run(new(live, IsAuto: true))).Outcome;
        }
        finally
        {
            auth.LetPress(true);
        }
        // The server no longer accepts the device's key for the account.
        if (
            result == AutoSignInResult.Failed
            && AuthService.HasLogin(live.Provider)
            && Game.Of<IdentityService>().CurrentUser is null
        )
            return AutoSignInResult.ManualReauthRequired;
        if (
            result == AutoSignInResult.Success
            && live is { Provider: AuthProviderType.Guest, FirebaseUser.UserId: var uid }
            && SaveLoadDataManager.Instance.Server.tutorialDone
        )
            CountUnprotected(uid);
        return result;
    }

    async Task<AutoSignInResult> BringBack(AuthResult known)
    {
        auth.Tell("signin.preparing");
        string failure;
        try
        {
            AuthResult? restored = await auth.Service.TryRestoreSessionAsync(known);
            IsLoginLost = restored is null;
            if (restored is not null)
                return (await auth.Finalization.Run(new(restored, IsAuto: true))).Outcome;
            failure = "This device has lost the key of the account.";
        }
        catch (Exception problem)
        {
            failure = problem.Message;
        }
        auth.Tell("UI_Auth_AutoSignInFailedShort_Info");
        auth.RaiseSignInFailed(failure, isAuto: true);
        SignInEvents.TellFailure(known.Provider, isAuto: true, failure);
        return AutoSignInResult.Failed;
    }

    /// <summary>
    /// Counts the returns of guests who have finished the lessons, and reminds them that they would lose their heroes
    /// with this device.
    /// </summary>
    static void CountUnprotected(string uid)
    {
        const string Key = "diag.case_b_restored_guest_with_progress.";
        KeyValueStore store = Game.Of<KeyValueStore>();
        string who = AccountMark.Of(uid),
            count = $"{Key}count_{who}";
        // The next change of a setting writes both, since they aren't worth a wait for the disk.
        store.SetInt(count, store.GetInt(count) + 1);
        store.SetText($"{Key}lastUtc_{who}", $"{Game.Current.Clock.GetUtcNow().Ticks}");
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.RestoredAnonymousWithProgress);
    }
}
