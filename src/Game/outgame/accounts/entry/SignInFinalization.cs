using Engine;
using OutGame.Analytics;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>
/// What follows each successful sign-in until the player can play: the device remembers the account, the game belongs
/// to it, the server knows it, and its save is there. The order matters, since each step relies on those before it. The
/// identity service may have changed to another account during any wait, and then nobody is let in.
/// </summary>
public sealed class SignInFinalization(AuthManager auth)
{
    /// <summary>By this failure screens know that only the connection is missing.</summary>
    public const string NeedsNetwork = "NETWORK_REQUIRED_BEFORE_TERMS";

    string? _readyUid;

    public bool IsReady => HasCompletedServerSession(IdentityService.LiveUid, AuthRuntimeContext.Uid, _readyUid);

    public static bool HasCompletedServerSession(string? liveUid, string? contextUid, string? completedUid) =>
        !string.IsNullOrEmpty(liveUid) && liveUid == contextUid && liveUid == completedUid;

    /// <exception cref="AuthCanceledException">The player doesn't want to any more.</exception>
    public async Task<AccountEnd<AutoSignInResult>> Run(EntryWish wish)
    {
        var refusals = new SignInRefusals(auth, wish);
        try
        {
            return await LetIn(wish, refusals);
        }
        catch (Exception problem)
        {
            _readyUid = null;
            if (problem is AuthCanceledException)
                throw;
            return refusals.Failure(problem.Message);
        }
    }

    async Task<AccountEnd<AutoSignInResult>> LetIn(EntryWish wish, SignInRefusals refusals)
    {
        int change = OpenChange.Number;
        string uid = wish.Player.FirebaseUser?.UserId ?? "";
        if (!IsLive(uid, orNobody: true))
            return refusals.Unstable("current user mismatch", "auth_current_user_mismatch_pre_upsert");
        if (IsMeantForAnother(uid))
        {
            await SessionRecovery.SignBackIn(auth.PlayerData.CachedFirebaseUid);
            return refusals.WrongAccount();
        }
        (PlayerDataService.AuthRecord record, bool isNew, bool mayClaimSave) = Enter(wish.Player, uid);
        if (OpenChange.IsUnderWay)
            await auth.Service.WarmUpCurrentIdTokenAsync(
                forceRefresh: true,
                timeoutSeconds: 8,
                "account_transition_finalize"
            );
        // The change that has led here may have asked the server about this account a moment ago.
        bool isAccepted = RestoreVerifiedSession.IsActiveFor(uid) || await TellServer(wish, isNew);
        if (IsOvertaken())
            return refusals.Overtaken();
        if (!isAccepted)
        {
            // The game tries again by itself, and would let in whichever account is signed in. That must be this one.
            bool mayTryAgain = !wish.IsAuto || IsLive(uid, orNobody: false);
            return mayTryAgain
                ? refusals.NoServer()
                : refusals.Unstable("current user unverified before retry", "auth_current_user_unverified_pre_retry");
        }
        if (!SaveLoadDataManager.Instance.IsInitialized)
            SaveLoadDataManager.Instance.InitializeFromLocal();
        // In the title there was no save to claim until now.
        if (mayClaimSave)
            Claim(uid);
        PullAtBootResult? pulled = wish.IsOfPlayingGuest ? null : await Pull(uid, isNew);
        if (IsOvertaken())
            return refusals.Overtaken();
        if (refusals.NoSave(pulled) is { } lacking)
            return lacking;
        string welcome = auth.Tell(Welcome(isNew, wish.IsAuto));
        if (!IsLive(uid, orNobody: true))
            return refusals.Unstable("current user mismatch", "auth_current_user_mismatch_pre_success");
        // Only others who build on the game set that.
        if (AccountRestartCoordinator.IsAuthStateBroken(out string broken))
            return refusals.Unstable("stale late completion", $"broken_auth:{broken}");
        bool isGranted = wish.BeforeSuccess is null || await TakeLastStep(wish.BeforeSuccess);
        if (!isGranted)
            return refusals.NotRecovered();
        Succeed(wish, uid, new(record, isNew, pulled is { appliedFullSnapshot: true }));
        return new(AutoSignInResult.Success, welcome);

        // A change that has begun meanwhile isn't this sign-in's to end.
        bool IsOvertaken() => OpenChange.Number != change;
    }

    /// <summary>
    /// False when the server could not be asked, or doesn't accept the player. After a success, a guest who doesn't
    /// play yet is invited to keep his account.
    /// </summary>
    static async Task<bool> TellServer(EntryWish wish, bool isNew)
    {
        bool isAccepted = await ServerSignIn.Tell(wish, isNew);
        if (isAccepted && !wish.IsOfPlayingGuest)
            GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.AppRestartedAsGuest);
        return isAccepted;
    }

    void Succeed(EntryWish wish, string uid, AuthSuccessPayload payload)
    {
        SignInMarks.Clear();
        _readyUid = uid;
        StartupRetryTelemetry.ClearAuthStagePending();
        if (!wish.IsOfPlayingGuest)
            auth.RaiseSignInSucceeded(payload, wish.IsAuto);
        DeferredTermsConsent.TrySubmitIfReadyAsync().Watch("telling what was agreed to");
        Complete(wish, payload.IsNew);
    }

    static string Welcome(bool isNew, bool isAuto) =>
        (isNew, isAuto) switch
        {
            (true, true) => "signin.joined_by_itself",
            (true, false) => "signin.joined",
            (false, true) => "signin.done_by_itself",
            (false, false) => "signin.done",
        };

    /// <summary>The player has chosen another account meanwhile, and this sign-in comes too late.</summary>
    static bool IsMeantForAnother(string uid) => OpenChange.LeadsTo is { } target && target != uid;

    /// <summary>Makes the account the one that plays, with a server or without.</summary>
    (PlayerDataService.AuthRecord Record, bool IsNew, bool MayClaimSave) Enter(AuthResult result, string uid)
    {
        _readyUid = null;
        if (auth.PlayerData.CachedFirebaseUid is { } before && before != uid)
            DeferredTermsConsent.ClearPending();
        // Decided before the device remembers the new account: a save without an owner belongs to the guest who has
        // played here until now.
        bool mayClaimSave =
            result.Provider == AuthProviderType.Guest && (auth.PlayerData.CachedFirebaseUid ?? uid) == uid;
        (PlayerDataService.AuthRecord record, bool isNew) = auth.PlayerData.UpsertAuthRecord(result);
        AccountScopedCacheCoordinator.Enter(uid);
        AuthRuntimeContext.Instance.SetSession(result, record);
        if (mayClaimSave)
            Claim(uid);
        return (record, isNew, mayClaimSave);
    }

    /// <summary>
    /// Writes the owner into a save that has none. Otherwise a later sign-in would put the server's save in its place.
    /// </summary>
    static void Claim(string uid)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.IsInitialized && save.LocalOwnerUid is "")
            save.StampLocalOwnerUid(uid, writeToDisk: save.CanSave);
    }

    async Task<PullAtBootResult?> Pull(string uid, bool isNew)
    {
        if (!auth.pullCloudAfterSignIn)
            return null;
        var cloud = Game.Of<ICloudSave>();
        AnalyticsEventManager.Instance.RecordCloudsaveSyncStart();
        try
        {
            await cloud.PullAtBootAsync(uid, isNew, preferCloudEvenIfNoRun: false);
        }
        catch (Exception problem) when (problem is not AuthCanceledException)
        {
            Log.Warning($"[auth] the save could not be fetched: {problem.Message}");
        }
        AnalyticsEventManager.Instance.RecordCloudsaveSyncEnd();
        return cloud.BuildLastPullResult();
    }

    static async Task<bool> TakeLastStep(Func<Task<bool>> beforeSuccess)
    {
        try
        {
            return await beforeSuccess();
        }
        catch (Exception problem)
        {
            Log.Warning($"[auth] the last step before the game has failed: {problem.Message}");
            return false;
        }
    }

    /// <summary>Ends a change of the account, and counts the start. A failure doesn't keep the player out.</summary>
    static void Complete(EntryWish wish, bool isNew)
    {
        try
        {
            if (OpenChange.IsUnderWay)
                OpenChange.Mark(AccountRestartStage.EnterGame, "signed in");
            OpenChange.Complete("signin_succeeded");
            SaveLoadDataManager.Instance.IncrementLaunchCountOncePerProcess();
            SignInEvents.TellSuccess(wish.Player, isNew, wish.IsAuto);
        }
        catch (Exception problem)
        {
            Log.Error("[auth] a sign-in could not be completed", problem);
        }
    }

    /// <summary>Whether that account is signed in at the identity service.</summary>
    /// <param name="orNobody">The answer while nobody is signed in there.</param>
    static bool IsLive(string uid, bool orNobody) => IdentityService.LiveUid is { } live ? live == uid : orNobody;
}
