using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// The title. A new player signs the guest book, and all others are led on without a press unless there is something to
/// ask. <see cref="TitleSignIn"/> finds out who plays, and <see cref="TitleEntry"/> leads him to his camp.
/// </summary>
public sealed class AuthUiController : Component
{
    public string nextSceneName = GameSceneBootstrapper.Scene;

    /// <summary>When off, nobody has to agree to the terms.</summary>
    public bool enableTermsGate = true;

    public bool autoAcceptTermsWhenNoHandler;
    public float titleEntryCoverFadeOutSeconds = 0.2f;

    /// <summary>How long a new player looks at the castle before he is asked anything, unless he taps.</summary>
    public float bookSeconds = 1.5f;

    public required TitleIndicator indicator;
    public required BootStatusPanel notice;
    public required GuestQuestion question;
    public required AccountDeletionRecoveryPopupController deletion;
    public required TitleTermsPopupController terms;
    public required Button tap;

    /// <summary>A guest may agree before he has an account, and isn't asked again once he has it.</summary>
    bool _areTermsAccepted;

    TitleSignIn SignIn => field ??= new(this);
    TitleEntry Entry => field ??= new(this);
    internal DeletedAccount DeletedAccount => field ??= new(this);

    static TransitionCanvasManager Covers => TransitionCanvasManager.Instance;

    public async Task<TermsGateDecision> AskTerms(string source, bool isDeferred)
    {
        if (
            _areTermsAccepted
            || !enableTermsGate
            || RestoreVerifiedSession.IsTermsAcceptedFor(AuthRuntimeContext.Instance.FirebaseUid)
        )
            return TermsGateDecision.Accepted;
        TermsGateDecision decision = await TitleTermsGateRegistry.RequestDecisionAsync(
            new(source, Engine.Application.Version, isDeferred),
            autoAcceptTermsWhenNoHandler
        );
        _areTermsAccepted = decision == TermsGateDecision.Accepted;
        return decision;
    }

    /// <summary>The server knows the player. From here on <see cref="TitleEntry"/> leads him.</summary>
    public void LetIn()
    {
        notice.Hide();
        Entry.Go(TitleStep.Account).Watch("the way in");
    }

    /// <summary>Loads the game's scene beside the title, so that it is ready in time.</summary>
    public void PrepareGame()
    {
        if (nextSceneName.Length > 0)
            Covers.BeginScenePreload(nextSceneName);
    }

    public void EnterGame()
    {
        indicator.Start("UI_Loading_Complete_Info");
        indicator.Jump(1);
        StartScene.Answered();
        if (nextSceneName.Length > 0)
            AuthManager.Instance.GoToGameSceneWithTransition();
    }

    /// <summary>Ends with a tap, or after that time.</summary>
    public async Task Tapped(float seconds)
    {
        var tapped = new TaskCompletionSource();
        tap.Clicked += () => tapped.TrySetResult();
        Routine patience = After(seconds, () => tapped.TrySetResult());
        try
        {
            await tapped.Task;
        }
        finally
        {
            patience.Stop();
            tap.ClearClicked();
        }
    }

    /// <summary>
    /// Shows the player a page of the guest book. Until it is settled who plays, it leads back to that question.
    /// </summary>
    /// <param name="mode">What the button does, for the telemetry.</param>
    /// <param name="goOn">Null when there is no way on.</param>
    public void Tell(string title, string message, string button, string mode, string reason, Func<Task>? goOn)
    {
        indicator.Stop();
        question.Hide();
        StartupRetryTelemetry.RetryUiShown(
            StartupRetryTelemetry.SurfaceTitle,
            mode,
            "AuthUiController",
            buttonBound: true,
            groupBound: true,
            buttonVisible: true,
            buttonInteractable: goOn is not null,
            reason,
            messageKey: null
        );
        notice.Show(
            new(title),
            new(message),
            new(button),
            goOn is null ? null : () => Retry(mode, reason, goOn).Watch(mode)
        );
        // That signs him out, and a guest would never find his account again.
        bool isGuest = Game.Of<IdentityService>().CurrentUser is { IsAnonymous: true };
        if (StartScene.AsksWho && !isGuest)
            notice.OfferBack(SignIn.AskAgain);
    }

    /// <summary>The server doesn't answer, and the player decides when it is asked again.</summary>
    public void TellConnection(string reason, Func<Task> goOn) =>
        Tell(
            Game.Of<Texts>().Get("title.closed"),
            AuthUiMessages.CheckConnection,
            AuthUiMessages.ReconnectName,
            StartupRetryTelemetry.ModeReconnect,
            reason,
            goOn
        );

    /// <summary>Without any network, shows the page for that, whose button begins the game anew.</summary>
    /// <returns>False when there is a network, and only the server is silent.</returns>
    public bool TellOffline(string reason)
    {
        if (
            !NetConnectivity.IsDefinitelyOffline
            || !Covers.TryShowNetworkDisconnect(reason, () => ConnectionNotices.RestartToTitle(reason))
        )
            return false;
        indicator.Stop();
        return true;
    }

    protected override void Created() => TitleTermsGateRegistry.Register(terms);

    protected override void Enabled()
    {
        TitleTermsGateRegistry.TermsSubmitInProgressChanged += TellSubmission;
        AuthManager auth = AuthManager.Instance;
        auth.OnSignInStarted += SignInBegan;
        auth.OnSignInFailed += SignInFailed;
    }

    protected override void Started()
    {
        AnalyticsEventManager.Instance.RecordTitleSceneTime();
        Covers.ReleaseTitleBootCover(titleEntryCoverFadeOutSeconds);
        SignIn.Begin().Watch("the title");
    }

    protected override void Disabled()
    {
        TitleTermsGateRegistry.TermsSubmitInProgressChanged -= TellSubmission;
        AuthManager auth = AuthManager.Instance;
        auth.OnSignInStarted -= SignInBegan;
        auth.OnSignInFailed -= SignInFailed;
    }

    protected override void Destroyed() => TitleTermsGateRegistry.Unregister(terms);

    async Task Retry(string mode, string reason, Func<Task> goOn)
    {
        notice.Hide();
        StartupRetryTelemetry.RetryClicked(
            StartupRetryTelemetry.SurfaceTitle,
            mode,
            "AuthUiController.OnRetryClicked",
            willExecute: true,
            isNoop: false,
            blockedReason: StartupRetryTelemetry.ModeNone,
            attemptIndex: 0
        );
        AppCheckTokenProvider.PrepareForUserRetry();
        await goOn();
        StartupRetryTelemetry.RetryActionResult(
            StartupRetryTelemetry.SurfaceTitle,
            mode,
            "AuthUiController.OnRetryClicked",
            success: true,
            reason,
            durationMs: -1,
            nextSurface: null
        );
    }

    void SignInBegan(bool isAuto, string doing)
    {
        PrepareGame();
        indicator.Start(doing);
        indicator.Reach(0.22f);
    }

    /// <summary>
    /// After a sign-in without a press only the text changes, since <see cref="TitleSignIn"/> decides how to go on.
    /// </summary>
    void SignInFailed(string failure, bool isAuto)
    {
        if (isAuto)
            indicator.Say(AuthUiMessages.AutoSignInFailedShort);
    }

    void TellSubmission(bool isInProgress)
    {
        if (isInProgress)
            indicator.Start("UI_Loading_CheckAccount_Info");
        else
            indicator.Say(AuthUiMessages.TermsSubmitFailed);
    }
}
