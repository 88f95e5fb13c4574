using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>Signs players in, and tells screens how that goes. The steps stand in small classes beside it.</summary>
public sealed partial class AuthManager : Singleton<AuthManager>, IForgetsAccount
{
    /// <summary>When off, only the title fetches a player's save, since it lets nobody in without.</summary>
    public bool pullCloudAfterSignIn = true;

    public string gameSceneName = GameSceneBootstrapper.Scene;
    public TransitionType loginTransitionType = TransitionType.Circle;
    public float loginTransitionHold = 0.6f;
    public bool loginTransitionFlip = true;

    /// <summary>Tells whether the game signs in by itself, and the key of the text to show meanwhile.</summary>
    public event Action<bool, string>? OnSignInStarted;

    public event Action<AuthSuccessPayload, bool>? OnSignInSucceeded;
    public event Action<string, bool>? OnSignInFailed;

    /// <summary>
    /// False while nobody may press anything. Nothing in the game listens: each of its screens closes before a change
    /// begins.
    /// </summary>
    public event Action<bool>? OnInteractableChanged;

    /// <summary>
    /// Tells what is being done, in the player's language. Only tools for developers listen: in the game's own pages he
    /// sees a wheel, and reads how it has ended.
    /// </summary>
    public event Action<string>? OnStatusChanged;

    public AuthManager()
    {
        Finalization = new(this);
        Automatic = new(this);
        Guest = new(this);
        Manual = new(this);
        Late = new(this);
    }

    /// <summary>The server knows who plays, and has said whether he may.</summary>
    public bool IsServerSessionReady => Finalization.IsReady;

    // Both are made in Created, before anything else is called.
    public IAuthService Service { get; private set; } = null!;
    public PlayerDataService PlayerData { get; private set; } = null!;
    public SignInFinalization Finalization { get; }
    internal AutomaticSignIn Automatic { get; }
    internal GuestSession Guest { get; }
    internal ManualSignIn Manual { get; }
    LateSignIns Late { get; }

    /// <summary>The sign-in that the device remembers; null while nobody has played here at this server.</summary>
    internal AuthResult? Known =>
        Game.Of<IdentityService>().IsOfOtherServer(PlayerData.CachedFirebaseUid) ? null : PlayerData.CachedAuth;

    // Signing in.

    /// <summary>Nobody has ever played here, so a new player needn't wait for his account.</summary>
    public bool IsDeferredGuestEntryEligibleFast() => Guest.IsFirstStart;

    /// <summary>
    /// Makes an account while its player plays already. If the server is away, it is tried again and again.
    /// </summary>
    public Task StartBackgroundGuestAuthAsync() => Guest.Begin();

    /// <summary>Asks whether the account may still play, since it may have been blocked during a break.</summary>
    public Task ReverifyAccountStatusOnResumeAsync() => ServerSignIn.AskAgain();

    // One change of the account at a time.

    /// <summary>False when another change is under way. Otherwise the caller has to end this one.</summary>
    public static bool TryBeginAccountChange() => Game.Own<ChangeLock>().TryBegin();

    public static void EndAccountChange() => Game.Own<ChangeLock>().End();

    /// <summary>Forgets the tokens of the last account, because another one plays from now on.</summary>
    /// <param name="clearRestoreVerifiedSession">
    /// Also forgets what was just found out about an account that is being brought back.
    /// </param>
    public static void ClearAccountBoundaryProcessCaches(string reason, bool clearRestoreVerifiedSession)
    {
        if (clearRestoreVerifiedSession)
            RestoreVerifiedSession.Clear();
        FirebaseHttpClient.ClearAuthTokenCachesForAccountBoundary(reason);
    }

    // Leaving the account.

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
        // As long as a change leads into another account, a new player gets none.
        OpenChange.Complete("left");
        Service.SignOut();
        PlayerData.ClearLocalCache(saveImmediately: false);
        Game.Of<KeyValueStore>().Delete(BackendEtagCache.Key);
        SignInMarks.Clear();
        AccountScopedCacheCoordinator.ClearAll();
        AccountScopedCacheCoordinator.ClearDurableQueueForUid(left);
    }

    // Entering the game.

    /// <summary>A player who is still to be taught begins with the first lesson.</summary>
    public void GoToGameSceneWithTransition()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        bool isTaught = save.IsTutorialCleared();
        if (!isTaught)
            save.Progress.currentStage = StageType.Tutorial;
        TransitionCanvasManager.Instance.TransitionToScene(
            isTaught ? loginTransitionType : TransitionType.Fade,
            gameSceneName,
            loginTransitionHold,
            isTaught && loginTransitionFlip,
            keepCovered: true,
            duration: 0.5f
        );
    }

    // What screens are told.

    internal void RaiseSignInStarted(bool isAuto)
    {
        RetentionTelemetry.OnSignInStarted(isAuto);
        OnSignInStarted.Tell(isAuto, "UI_Loading_CheckAccount_Info", "auth");
    }

    internal void RaiseSignInSucceeded(AuthSuccessPayload payload, bool isAuto)
    {
        RetentionTelemetry.OnSignInSucceeded();
        OnSignInSucceeded.Tell(payload, isAuto, "auth");
    }

    internal void RaiseSignInFailed(string message, bool isAuto)
    {
        RetentionTelemetry.OnSignInFailed(message);
        OnSignInFailed.Tell(message, isAuto, "auth");
    }

    internal void LetPress(bool isAllowed) => OnInteractableChanged.Tell(isAllowed, "auth");

    /// <param name="key">The key of a text. Any other text is shown as it is.</param>
    /// <returns>The text, which those show to the player who tell him how it has ended.</returns>
    internal string Tell(string key)
    {
        string told = Game.Of<Texts>().Get(key);
        OnStatusChanged.Tell(told, "auth");
        return told;
    }

    void IForgetsAccount.ForgetAccount() => DeferredTermsConsent.ClearPending();

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Service = new AuthService();
        PlayerData = new();
        Game.Application.FocusGained += AskAgain;
    }

    protected override void Update() => Late.Look();

    protected override void Destroyed()
    {
        Game.Application.FocusGained -= AskAgain;
        base.Destroyed();
    }

    void AskAgain() => ReverifyAccountStatusOnResumeAsync().Watch("asking whether the account may play");
}
