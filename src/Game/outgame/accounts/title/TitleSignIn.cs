using Audio.BGM;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Finds out who plays, and lets a new player in before he has an account.</summary>
sealed class TitleSignIn(AuthUiController title)
{
    const int MostRecoveries = 2,
        EventPatienceSeconds = 15;

    readonly TitleFlowCoordinator _flow = new(AuthManager.Instance);

    /// <summary>The server knows the player. What follows is done by <see cref="TitleEntry"/>.</summary>
    public bool IsDone { get; set; }

    /// <summary>
    /// Nobody is signed in, but the player may have an account: he has just signed out, or has chosen another server.
    /// </summary>
    static bool MayHaveAccount =>
        Game.Find<IAccountLogins>() is not null && (BackendEndpoints.IsElsewhere || StartScene.AsksWho);

    static AuthManager Auth => AuthManager.Instance;

    public async Task Begin()
    {
        AccountPassage passage = Game.Own<AccountPassage>();
        if (passage.GoesAt is { } goesAt)
        {
            passage.GoesAt = null;
            title.Tell(
                Get("UI_Setting_AccountDelete_Name"),
                $"{Get("UI_Account_DeletionRequested_Info")}\n{AccountStatusTexts.Deletion(goesAt)}",
                Get("UI_Confirm_Name"),
                StartupRetryTelemetry.ModeNone,
                "deletion_requested",
                Begin
            );
            return;
        }
        if (!await title.DeletedAccount.Settle())
            return;
        for (int tries = 1; ; tries++)
        {
            title.indicator.Start("UI_Loading_AppInit_Info");
            title.indicator.Jump(0.05f);
            TitleFlowCheckpoint reached = await _flow.BeginAsync(shouldAutoSignIn: true);
            if (IsDone || !title.IsAlive)
                return;
            if (reached.Phase != TitleEntryPhase.AuthRecoveryPending || tries > MostRecoveries)
            {
                await GoOn(reached.Phase);
                return;
            }
            title.indicator.Start("UI_Loading_CheckAccount_Info");
            await Wait(tries);
            if (IsDone)
                return;
        }
    }

    async Task GoOn(TitleEntryPhase phase)
    {
        switch (phase)
        {
            case TitleEntryPhase.DeferredGuestEntry when MayHaveAccount:
                await Greet();
                if (title.IsAlive)
                    AskWho(isKnown: false);
                break;
            case TitleEntryPhase.DeferredGuestEntry:
                await LetIn();
                break;
            case TitleEntryPhase.AuthRecoveryPending:
                TellConnection("automatic_auth_recovery_exhausted");
                break;
            case TitleEntryPhase.ManualReauthRequired
                when Auth.CanReauthenticateKnownAccount && Game.Find<IAccountLogins>() is not null:
                StartScene.AskFirst();
                AskWho(isKnown: true);
                break;
            case TitleEntryPhase.ManualReauthRequired:
                TellLost();
                break;
            case TitleEntryPhase.WaitingForAuthEvents:
                await Wait(EventPatienceSeconds);
                if (!IsDone)
                    TellFailure();
                break;
            case var _ when Auth.IsLoginLost:
                TellLost();
                break;
            default:
                TellFailure();
                break;
        }
    }

    /// <summary>Lets a new player look at the castle first.</summary>
    async Task Greet()
    {
        // Only a new player hears music here. All others have a volume of their own, in a save that isn't read yet.
        Bgm.Raise(BgmEvent.EnterTitle);
        title.PrepareGame();
        title.indicator.Call();
        await title.Tapped(title.bookSeconds);
    }

    /// <summary>Asks whether the player is new or has an account. Either answer lets him in.</summary>
    /// <param name="isKnown">This device remembers the account, and has lost its key.</param>
    void AskWho(bool isKnown)
    {
        title.indicator.Stop();
        GuestQuestion.Answer guest = new(
            Get("signin.new"),
            Get("signin.new_info"),
            Get("signin.guest"),
            isKnown ? AskSure : () => LetIn(isAsked: true).Watch("the way in")
        );
        GuestQuestion.Answer login = new(Get("signin.known"), Get("signin.known_info"), Get("signin.account"), () =>
            SignIn(isKnown).Watch("signing in")
        );
        // After a sign-out, the old player comes back more often than a new one.
        bool hasPlayed = isKnown || StartScene.AsksWho;
        title.question.Ask(
            Get("signin.question"),
            hasPlayed ? login : guest,
            hasPlayed ? guest : login,
            isKeyFirst: hasPlayed
        );
    }

    async Task SignIn(bool isKnown)
    {
        string why = AuthUiMessages.SignInFailedRetry;
        Auth.OnStatusChanged += Listen;
        ManualSignInOutcome outcome;
        try
        {
            outcome = await (
                isKnown
                    ? Auth.ReauthenticateKnownAccountAsync()
                    : Auth.TryManualSignInWithOutcomeAsync(AuthProviderType.Google, null, isAuto: false)
            );
        }
        finally
        {
            Auth.OnStatusChanged -= Listen;
        }
        if (outcome == ManualSignInOutcome.Success || IsDone || !title.IsAlive)
            return;
        if (outcome == ManualSignInOutcome.Canceled)
            AskWho(isKnown);
        else if (!title.TellOffline("manual_sign_in"))
        {
            title.Tell(
                Get("title.closed"),
                why,
                AuthUiMessages.RetryName,
                StartupRetryTelemetry.ModeAuthRetry,
                "manual_sign_in",
                () => SignIn(isKnown)
            );
            title.notice.OfferBack(() =>
            {
                title.notice.Hide();
                AskWho(isKnown);
            });
        }

        void Listen(string status) => why = status;
    }

    Task LetIn() => LetIn(isAsked: false);

    /// <summary>
    /// Lets a new player in. His account is made meanwhile, and the server hears of his consent as soon as there is
    /// one.
    /// </summary>
    /// <param name="isAsked">
    /// The player has just chosen a new game and may go back to that question, so no account is made before he has
    /// answered about the terms.
    /// </param>
    async Task LetIn(bool isAsked)
    {
        try
        {
            if (!isAsked)
            {
                GuestEntry.JoinAsync().Watch("making an account");
                await Greet();
            }
            if (!title.IsAlive)
                return;
            title.terms.MayGoBack = isAsked;
            TermsGateDecision decision = await title.AskTerms("deferred_guest_entry", isDeferred: true);
            if (!title.IsAlive)
                return;
            if (isAsked && decision == TermsGateDecision.Declined)
            {
                AskWho(isKnown: false);
                return;
            }
            if (isAsked)
                GuestEntry.JoinAsync().Watch("making an account");
            Enter(decision);
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Warning($"[title] somebody new could not come in: {problem.GetType().Name}: {problem.Message}");
            TellFailure();
        }
    }

    void Enter(TermsGateDecision decision)
    {
        const string NotAccepted = "terms_not_accepted";
        bool isAccepted = decision == TermsGateDecision.Accepted;
        StartupRetryTelemetry.DeferredGuestEntry(
            $"{decision}",
            backgroundAuthStarted: true,
            isAccepted,
            isAccepted ? "accepted" : NotAccepted
        );
        if (isAccepted)
        {
            DeferredTermsConsent.TrySubmitIfReadyAsync().Watch("telling what was agreed to");
            title.EnterGame();
        }
        else
            title.Tell(
                "",
                TitleEntry.WhyNot(decision),
                AuthUiMessages.RetryName,
                StartupRetryTelemetry.ModeAuthRetry,
                NotAccepted,
                LetIn
            );
    }

    void TellFailure()
    {
        if (!title.TellOffline("auth_retry_hard_offline"))
            title.Tell(
                Get("title.closed"),
                AuthUiMessages.SignInFailedRetry,
                AuthUiMessages.RetryName,
                StartupRetryTelemetry.ModeAuthRetry,
                "sign_in_failed",
                Begin
            );
    }

    void TellConnection(string reason)
    {
        if (!title.TellOffline(reason))
            title.TellConnection(reason, Begin);
    }

    /// <summary>Says that the account is lost, since no other try would bring it back.</summary>
    void TellLost()
    {
        StartScene.AskFirst();
        title.Tell(
            Get("title.lost"),
            Get("title.lost.info"),
            Get("title.new_game"),
            StartupRetryTelemetry.ModeNone,
            "account_lost",
            () =>
            {
                AskSure();
                return Task.CompletedTask;
            }
        );
    }

    void AskSure() => NewPlayer.Ask(title, "account_lost", Begin);

    Task Wait(float seconds) => Task.Delay(TimeSpan.FromSeconds(seconds), title.Clock, title.Lifetime);

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
