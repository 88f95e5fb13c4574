using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>A guest, his login and a second machine, with one server between them.</summary>
public sealed class AccountTripTests : IDisposable
{
    const string Elsewhere = "https://game.example";

    readonly TitleGame _here = new(),
        _there;
    readonly PlayedPage _page;
    readonly Dictionary<TitleGame, AccountPassage> _passages = [];

    public AccountTripTests()
    {
        _page = new(_here.Server);
        _there = new(_here.Server) { Page = _page };
        _here.Page = _page;
    }

    static AuthManager Auth => AuthManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Dispose()
    {
        _there.Dispose();
        _here.Dispose();
    }

    [Fact]
    public void His_heroes_wait_for_him_on_another_machine()
    {
        string uid = _here.Join(server: Elsewhere),
            other = _there.Join(server: Elsewhere);
        int gems = 0;
        Play(_here, driver => gems = Link(driver));
        Play(_here, driver => ReadThatHeIsLinked(driver, uid), ends: false);
        _page.As("Ann");
        Play(_there, Restore);
        _page.Visit = static _ => throw new InvalidOperationException("Nobody should be asked.");
        Play(_there, driver =>
        {
            Assert.Equal(uid, TitleGame.Uid);
            Assert.Equal(uid, Save.LocalOwnerUid);
            Assert.False(AccountRestartCoordinator.IsAccountTransitionActive());
            Assert.True(Game.Own<UntaughtPresses>().IsNone);
            driver.StepUntil(() => Save.Server.starGem == gems, 10);
            SignOut(driver);
        });
        // The player who used this machine before still finds his own game.
        Play(
            _there,
            driver =>
            {
                driver.Ask(ct => Game.Of<IdentityService>().SignInAgainAsync(other, ct));
                Auth.RestartToTitleAfterAccountChange(null);
            },
            isInCamp: false
        );
        Play(_there, _ => Assert.Equal((other, other), (TitleGame.Uid, Save.LocalOwnerUid)), ends: false);
    }

    /// <summary>A guest who has spent some gems makes a login.</summary>
    /// <returns>How many he has left.</returns>
    int Link(GameDriver driver)
    {
        // He is still in the lessons of the camp, and has to read all the same that he is linked.
        Save.Local.campBonfireInteractCompleted = true;
        Save.Server.campTutorialDone = false;
        driver.SpendElsewhere(7);
        Assert.True(IsWarnedAsGuest(driver));
        int left = driver.Balance("StarGem");
        _page.As("Ann", isNew: true);
        driver.Click(driver.OpenPopup<LinkAccountPopupController>().googleButton);
        return left;
    }

    static void ReadThatHeIsLinked(GameDriver driver, string uid)
    {
        Assert.Equal(uid, TitleGame.Uid);
        Assert.Equal(AuthProviderType.Google, AuthRuntimeContext.Instance.CurrentAuth.Provider);
        Assert.True(Save.Local.campBonfireInteractCompleted);
        const string Told = "Linked! Your heroes are safe now";
        driver.StepUntil(() => driver.Message == Told, 5);
        // Zeriz speaks to him at once, and the message stays until it is read.
        Assert.True(
            TutorialManager.Instance.StartTutorialSequence(
                TutorialStepType.CampWakeUp,
                GameManager.Instance.ActivePlayer.Object,
                forceStart: true
            )
        );
        driver.StepUntil(static () => WorldSpaceCanvasRoot.Instance.HasActiveSpeechBubble, 2);
        Assert.Equal(Told, driver.Message);
        Assert.Contains(driver.Ask(static _ => MailService.GetInboxAsync(forceRefresh: true)), static mail =>
            mail.id == "account_link_1"
        );
        Assert.False(IsWarnedAsGuest(driver));
    }

    static void Restore(GameDriver driver)
    {
        // The guest here has skipped the lessons, and hasn't taken a step.
        Game.Own<UntaughtPresses>().Expect();
        PopupCanvasManager.Instance.OpenRestoreAccountPopup();
        driver.Run(0.5f);
        driver.Click(Popups.Get<RestoreAccountPopupController>().googleButton);
    }

    static void SignOut(GameDriver driver)
    {
        PlayerCard card = Popups.Open<SettingsPopupUI>().account;
        driver.Run(0.6f);
        driver.Click(card.signOutButton);
        driver.Run(0.6f);
        driver.Click(Popups.Get<AccountDeletionConfirmPopup>().confirmButton);
        driver.StepUntil(() => driver.Game.Application.RestartScene is not null, 10);
        // His save was sent to the server before he is signed out.
        Assert.Contains(driver.Server.Calls, static call => call is { Function: "savePutCopy", Status: 200 });
    }

    /// <summary>One game, from the title to the camp and on until it has to begin anew.</summary>
    void Play(TitleGame machine, Action<GameDriver> play, bool ends = true, bool isInCamp = true)
    {
        using GameDriver driver = machine.Start(
            accounts: _passages.GetValueOrDefault(machine) ?? (_passages[machine] = new())
        );
        if (isInCamp)
            driver.StepUntil(IsIn, 30);
        play(driver);
        if (ends)
            driver.StepUntil(() => driver.Game.Application.RestartScene == "0.Boot", 30);
        // The program closes as usual.
        Task saved = driver.Game.Application.Quit();
        driver.StepUntil(() => saved.IsCompleted, 10);

        // Whether the heroes are safe is told in the camp. The title only says what it is loading.
        bool IsIn()
        {
            Assert.DoesNotContain(
                "heroes are",
                driver.Game.Scenes.Find<OutGame.Boot.TitleIndicator>()?.loadingText.Value ?? ""
            );
            return Whereabouts.IsInCamp && Auth.IsServerSessionReady;
        }
    }

    static bool IsWarnedAsGuest(GameDriver driver) =>
        driver.Ask(BackendClients.Iap.PreflightAsync).requiresGuestWarning;
}
