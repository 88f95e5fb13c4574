using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Finds out who plays. Players without an account are let in by <see cref="GuestWelcome"/>.</summary>
sealed class TitleSignIn(AuthUiController title)
{
    const int MostRecoveries = 2;

    /// <summary>
    /// Nobody is signed in, but the player may have an account: he has just signed out, or has chosen another server.
    /// </summary>
    static bool MayHaveAccount =>
        Game.Find<IAccountLogins>() is not null && (BackendEndpoints.IsElsewhere || StartScene.AsksWho);

    static AuthManager Auth => AuthManager.Instance;

    GuestWelcome Guests => field ??= new(title, this);

    public async Task Begin()
    {
        AccountPassage passage = Game.Own<AccountPassage>();
        if (passage.GoesAt is { } goesAt)
        {
            passage.GoesAt = null;
            TellDeletion(goesAt);
            return;
        }
        if (!await title.DeletedAccount.Settle())
            return;
        for (int tries = 1; ; tries++)
        {
            title.indicator.Start("UI_Loading_AppInit_Info");
            title.indicator.Jump(0.05f);
            AutoSignInResult result = await Auth.Automatic.TryForTitle();
            if (!title.IsAlive)
                return;
            if (result != AutoSignInResult.RetryableFailure || tries > MostRecoveries)
            {
                await GoOn(result);
                return;
            }
            title.indicator.Start("UI_Loading_CheckAccount_Info");
            await Task.Delay(TimeSpan.FromSeconds(tries), title.Clock, title.Lifetime);
        }
    }

    /// <summary>Asks whether the player is new or has an account.</summary>
    /// <param name="isKnown">This device remembers the account, and has lost its key.</param>
    public void AskWho(bool isKnown)
    {
        title.indicator.Stop();
        GuestQuestion.Answer guest = new(
            Get("signin.new"),
            Get("signin.new_info"),
            Get("signin.guest"),
            isKnown ? AskSure : () => Guests.LetGuestIn().Watch("the way in")
        );
        GuestQuestion.Answer login = new(Get("signin.known"), Get("signin.known_info"), Get("signin.account"), () =>
            SignIn(isKnown ? null : AuthProviderType.Google).Watch("signing in")
        );
        // Whoever has signed out, or has just tried a login, is more often the old player than a new one.
        bool hasPlayed = isKnown || StartScene.AsksWho;
        title.question.Ask(
            Get("signin.question"),
            hasPlayed ? login : guest,
            hasPlayed ? guest : login,
            isKeyFirst: hasPlayed,
            isKnown ? null : other => SignIn(other).Watch("signing in")
        );
    }

    /// <summary>
    /// Leads back from a page of the guest book to the question who plays. He may have taken the wrong login.
    /// </summary>
    public void AskAgain()
    {
        title.notice.Hide();
        bool isSignedIn = IdentityService.LiveUid is not null;
        Auth.SignOut();
        // An answer that is still on its way would let him into the account that he doesn't want.
        if (isSignedIn)
            AuthRestarts.FromBoot("another_login");
        else
            AskWho(isKnown: false);
    }

    public void TellFailure()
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

    Task GoOn(AutoSignInResult result) =>
        result switch
        {
            AutoSignInResult.Success => Do(title.LetIn),
            AutoSignInResult.Skipped or AutoSignInResult.DeferredGuestEntry => GreetStranger(),
            AutoSignInResult.RetryableFailure => Do(TellSlow),
            AutoSignInResult.ManualReauthRequired => Do(AskForProof),
            AutoSignInResult.Failed or AutoSignInResult.BlockedByInitialization => Do(TellFailure),
        };

    static Task Do(Action tell)
    {
        tell();
        return Task.CompletedTask;
    }

    /// <summary>Nobody is signed in here, so the player is new unless he says otherwise.</summary>
    async Task GreetStranger()
    {
        if (!MayHaveAccount)
        {
            await Guests.LetNewPlayerIn();
            return;
        }
        await Guests.Greet();
        if (title.IsAlive)
            AskWho(isKnown: false);
    }

    void TellSlow()
    {
        const string Reason = "automatic_auth_recovery_exhausted";
        if (!title.TellOffline(Reason))
            title.TellConnection(Reason, Begin);
        FollowLateSignIn().Watch("a late sign-in");
    }

    void AskForProof()
    {
        if (!Auth.Manual.IsKnown || Game.Find<IAccountLogins>() is null)
        {
            TellLost();
            return;
        }
        StartScene.AskFirst();
        AskWho(isKnown: true);
    }

    /// <param name="provider">Null for the account that this device remembers, which has a login already.</param>
    async Task SignIn(AuthProviderType? provider)
    {
        // Until he is in, he may still choose another one.
        if (provider is not null)
            StartScene.AskWho();
        string? before = IdentityService.LiveUid;
        AccountEnd<ManualSignInOutcome> end = await (
            provider is { } chosen ? Auth.Manual.Try(chosen, null, isAuto: false) : Auth.Manual.TryAgain()
        );
        if (!title.IsAlive)
            return;
        if (end.Outcome == ManualSignInOutcome.Success)
            title.LetIn();
        else if (end.Outcome == ManualSignInOutcome.Canceled)
            AskWho(isKnown: provider is null);
        else if (!title.TellOffline("manual_sign_in"))
        {
            title.Tell(
                Get("title.closed"),
                end.Told,
                AuthUiMessages.RetryName,
                StartupRetryTelemetry.ModeAuthRetry,
                "manual_sign_in",
                // He may be signed in by now, and only the line has failed.
                () => IdentityService.LiveUid == before ? SignIn(provider) : Begin()
            );
            if (provider is null)
                title.notice.OfferBack(() =>
                {
                    title.notice.Hide();
                    AskWho(isKnown: true);
                });
        }
    }

    /// <summary>Confirms that the account of the last player will be deleted.</summary>
    void TellDeletion(string goesAt) =>
        title.Tell(
            Get("UI_Setting_AccountDelete_Name"),
            $"{Get("UI_Account_DeletionRequested_Info")}\n{AccountStatusTexts.Deletion(goesAt)}",
            Get("UI_Confirm_Name"),
            StartupRetryTelemetry.ModeNone,
            "deletion_requested",
            Begin
        );

    /// <summary>If the server was only slow, nobody has to press. Whoever has done so is on his way.</summary>
    async Task FollowLateSignIn()
    {
        if (
            Auth.Automatic.IsUnderWay
            && await Auth.Automatic.Try() == AutoSignInResult.Success
            && title is { IsAlive: true, notice.Object.IsOn: true }
        )
            title.LetIn();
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
            () => Do(AskSure)
        );
    }

    void AskSure() => NewPlayer.Ask(title, "account_lost", Begin);

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
