using Engine;
using OutGame.Analytics;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// The door to signing in. What is done behind it stands in the small classes below; screens only listen to its events.
/// </summary>
public sealed partial class AuthManager : Singleton<AuthManager>
{
    public bool pullCloudAfterSignIn = true;

    /// <summary>How long the title rests on a success.</summary>
    public float successVisualDelay;

    public string gameSceneName = GameSceneBootstrapper.Scene;
    public TransitionType loginTransitionType = TransitionType.Circle;
    public float loginTransitionHold = 0.6f;
    public bool loginTransitionFlip = true;

    /// <summary>Told with whether the game does it by itself, and the key of what is shown meanwhile.</summary>
    public event Action<bool, string>? OnSignInStarted;

    public event Action<AuthSuccessPayload, bool>? OnSignInSucceeded;
    public event Action<string, bool>? OnSignInFailed;

    /// <summary>False while nobody may press anything.</summary>
    public event Action<bool>? OnInteractableChanged;

    /// <summary>In the player's language.</summary>
    public event Action<string>? OnStatusChanged;

    public AuthManager()
    {
        Finalization = new(this);
        Automatic = new(this);
        Guest = new(this);
        Manual = new(this);
        Late = new(this);
    }

    public float SuccessVisualDelay => Math.Max(0, successVisualDelay);

    /// <summary>The server knows who plays, and has said whether he may.</summary>
    public bool IsServerSessionReady => Finalization.IsReady;

    // Both are there from the moment in which it wakes.
    public IAuthService Service { get; private set; } = null!;
    public PlayerDataService PlayerData { get; private set; } = null!;
    public SignInFinalization Finalization { get; }
    internal AutomaticSignIn Automatic { get; }
    internal GuestSession Guest { get; }
    ManualSignIn Manual { get; }
    LateSignIns Late { get; }

    /// <summary>Whom the device remembers; null while nobody has played here at this server.</summary>
    internal AuthResult? Known =>
        Game.Of<IdentityService>().IsOfOtherServer(PlayerData.CachedFirebaseUid) ? null : PlayerData.CachedAuth;

    // Signing in.

    /// <summary>Without a press. Whoever asks while it is tried gets the same answer.</summary>
    public Task<AutoSignInResult> TryAutoSignInAsync() => Automatic.Try();

    /// <summary>The last try has found out that this device has lost the key of whoever played here.</summary>
    public bool IsLoginLost => Automatic.IsLoginLost;

    /// <summary>Nobody has ever played here, so he needn't wait for his account.</summary>
    public bool IsDeferredGuestEntryEligibleFast() => Guest.IsFirstStart;

    /// <summary>
    /// Makes the account of somebody who plays already. A server that is away is tried until it is there.
    /// </summary>
    public Task StartBackgroundGuestAuthAsync() => Guest.Begin();

    /// <summary>True when the server knows him. Whoever asks while it is tried gets the same answer.</summary>
    public Task<bool> TryEnsureGuestSessionAsync() => Guest.Ensure();

    /// <summary>With a login, because the player wants to.</summary>
    public async Task<bool> ManualSignInAsync(AuthProviderType provider, string? debugId) =>
        await TryManualSignInWithOutcomeAsync(provider, debugId, isAuto: false) == ManualSignInOutcome.Success;

    /// <inheritdoc cref="ManualSignInAsync"/>
    public Task<ManualSignInOutcome> TryManualSignInWithOutcomeAsync(
        AuthProviderType provider,
        string? debugId,
        bool isAuto
    ) => Manual.Try(provider, debugId, isAuto);

    /// <summary>A login opens the account that this device remembers.</summary>
    public bool CanReauthenticateKnownAccount => Manual.IsKnown;

    /// <summary>Only that account will do.</summary>
    public Task<ManualSignInOutcome> ReauthenticateKnownAccountAsync() => Manual.TryAgain();

    /// <summary>After a break the account may have been blocked.</summary>
    public Task ReverifyAccountStatusOnResumeAsync() => ServerSignIn.AskAgain();

    public void SignOut()
    {
        Service.SignOut();
        PlayerData.SetAuth(null, null);
        Tell("signin.left");
    }

    // Marks that outlive the game.

    public static void SetSkipAutoSignInOnceFlag() => SignInMarks.Set(SignInMarks.SkipOnce);

    public static void ClearSkipAutoSignInOnceFlag() => SignInMarks.Take(SignInMarks.SkipOnce);

    public static bool IsManualReauthRequired() => SignInMarks.IsSet(SignInMarks.MustProve);

    public static void ClearManualReauthRequired() => SignInMarks.Take(SignInMarks.MustProve);

    // One change of the account at a time.

    /// <summary>False when another one is under way. Whoever gets it gives it back.</summary>
    public static bool TryBeginAccountChange() => Game.Own<AccountChange>().TryBegin();

    public static void EndAccountChange() => Game.Own<AccountChange>().End();

    public static bool IsAccountChangeUnderWay => Game.Own<AccountChange>().IsUnderWay;

    /// <summary>Another account plays from now on, and nothing that proved the one before may speak for it.</summary>
    /// <param name="clearRestoreVerifiedSession">
    /// Also what was just found out about an account that is being brought back.
    /// </param>
    public static void ClearAccountBoundaryProcessCaches(string reason, bool clearRestoreVerifiedSession)
    {
        if (clearRestoreVerifiedSession)
            RestoreVerifiedSession.Clear();
        FirebaseHttpClient.ClearAuthTokenCachesForAccountBoundary(reason);
    }

    // Into the game.

    /// <summary>Whoever is still to be taught begins with his first lesson.</summary>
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
        if (Guest.IsUnderWay)
            return;
        RetentionTelemetry.OnSignInStarted(isAuto);
        OnSignInStarted?.Invoke(isAuto, "UI_Loading_CheckAccount_Info");
    }

    internal void RaiseSignInSucceeded(AuthSuccessPayload payload, bool isAuto)
    {
        if (Guest.IsUnderWay)
            return;
        RetentionTelemetry.OnSignInSucceeded();
        OnSignInSucceeded?.Invoke(payload, isAuto);
    }

    internal void RaiseSignInFailed(string message, bool isAuto)
    {
        if (Guest.IsUnderWay)
        {
            Log.Warning($"[DEFERRED-GUEST] no account yet: {message}");
            return;
        }
        RetentionTelemetry.OnSignInFailed(message);
        OnSignInFailed?.Invoke(message, isAuto);
    }

    internal void LetPress(bool isAllowed) => OnInteractableChanged?.Invoke(isAllowed);

    internal void Tell(string key) => OnStatusChanged?.Invoke(Game.Of<Texts>().Get(key));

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

    sealed class AccountChange
    {
        public bool IsUnderWay { get; private set; }

        public bool TryBegin()
        {
            if (IsUnderWay)
                return false;
            IsUnderWay = true;
            return true;
        }

        public void End() => IsUnderWay = false;
    }
}
