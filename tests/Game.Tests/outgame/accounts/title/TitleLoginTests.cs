using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

/// <summary>The title asks "Who goes there?", and somebody comes back with his login.</summary>
public sealed class TitleLoginTests : IDisposable
{
    const string Elsewhere = "https://game.example";

    readonly TitleGame _here = new();
    readonly PlayedPage _page;

    public TitleLoginTests() => _here.Page = _page = new(_here.Server);

    static AuthManager Auth => AuthManager.Instance;

    public void Dispose() => _here.Dispose();

    /// <summary>The server inside the game knows only players whom this device knows too.</summary>
    [Fact]
    public void A_first_start_asks_only_at_a_server_that_somebody_has_chosen()
    {
        using GameDriver driver = _here.Start();
        driver.StepUntil(() => driver.Game.Scenes.Find<TitleTermsPopupController>() is not null, 5);
        Assert.Null(driver.Game.Scenes.Find<GuestQuestion>());
    }

    [Fact]
    public void Who_has_made_a_login_finds_his_account_on_a_second_machine()
    {
        string uid = _here.Join(server: Elsewhere);
        using (GameDriver driver = _here.Start("dim"))
        {
            driver.SignIn();
            _page.As("Ann", isNew: true);
            driver.Ask(_ => Auth.Service.LinkAsync(AuthProviderType.Google));
            driver.FinishSaving();
        }
        _page.As("Ann");
        using var there = new TitleGame(_here.Server) { Page = _page };
        using (GameDriver driver = there.Start("dim"))
        {
            Game.Of<KeyValueStore>().SetText(BackendEndpoints.PrefBaseUrl, Elsewhere);
            Game.Of<KeyValueStore>().Flush();
        }
        using (GameDriver driver = there.Start())
        {
            Answer(driver, static question => question.second);
            driver.StepUntil(() => Whereabouts.IsInCamp, 20);
            Assert.Equal((uid, uid), (TitleGame.Uid, driver.Find<SaveLoadDataManager>().LocalOwnerUid));
            driver.FinishSaving();
        }
        // From now on no page opens, here or there.
        _page.Visit = static _ => throw new InvalidOperationException("Nobody should be asked.");
        foreach (TitleGame machine in new[] { there, _here })
            using (GameDriver driver = machine.Start())
            {
                driver.StepUntil(() => Whereabouts.IsInCamp, 10);
                AuthResult auth = AuthRuntimeContext.Instance.CurrentAuth;
                Assert.Equal(uid, TitleGame.Uid);
                Assert.Equal(AuthProviderType.Google, auth.Provider);
                Assert.Equal("Ann", auth.FirebaseUser.ProviderData.Single().Name);
            }
    }

    /// <summary>Also at the server inside the game, where nobody new is asked who he is.</summary>
    [Fact]
    public void Who_has_signed_out_comes_back_with_his_login()
    {
        string uid = SignOut();
        using GameDriver driver = _here.Start();
        ThinkBetterOfIt(driver);
        ComeBack(driver);
        Assert.Equal((uid, "1.Game"), (TitleGame.Uid, StartScene.Choose(_here.Disk)));
    }

    [Fact]
    public void Whoever_has_signed_in_while_the_line_broke_needs_no_second_login()
    {
        string uid = SignOut();
        using GameDriver driver = _here.Start();
        _page.As("Ann");
        driver.Server.Troubled = ["gameAuthBootstrapUser"];
        driver.Server.LostRequests = int.MaxValue;
        Answer(driver, static question => question.first);
        driver.StepUntil(
            () => driver.Game.Scenes.Find<BootStatusPanel>() is { primaryButton.Object.IsActive: true },
            60
        );
        driver.Run(0.4f);
        driver.Server.LostRequests = 0;
        _page.Visit = static _ => throw new InvalidOperationException("He has just signed in.");
        driver.Click(driver.Find<BootStatusPanel>().primaryButton);
        driver.StepUntil(static () => Whereabouts.IsInCamp, 20);
        Assert.Equal(uid, TitleGame.Uid);
    }

    /// <summary>He was signed in with it already when the line broke, or the account is closed.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("tries again")]
    [InlineData("closed")]
    public void Whoever_has_taken_the_wrong_login_may_choose_another(string then)
    {
        string uid = SignOut();
        using (GameDriver driver = _here.Start())
        {
            _page.As("Ann");
            if (then == "closed")
                driver.Ask(_ => _here.Server.SetStatus(uid, AccountStatusValues.Banned));
            else
            {
                driver.Server.Troubled = ["gameAuthBootstrapUser"];
                driver.Server.LostRequests = int.MaxValue;
            }
            Answer(driver, static question => question.first);
            BootStatusPanel notice = TitleGame.WaitFor<BootStatusPanel>(driver, 60);
            if (then == "tries again")
            {
                driver.Click(notice.primaryButton);
                driver.Run(0.5f);
                TitleGame.WaitFor<BootStatusPanel>(driver, 60);
            }
            driver.Click(notice.back);
            driver.StepUntil(() => driver.Game.Application.RestartScene == "0.Boot", 5);
            driver.FinishSaving();
        }
        using (GameDriver driver = _here.Start())
        {
            Answer(driver, static question => question.second);
            driver.Click(TitleGame.WaitFor<TitleTermsPopupController>(driver, 5).agreeAllAndStartButton);
            driver.StepUntil(static () => Whereabouts.IsInCamp && Auth.IsServerSessionReady, 30);
            Assert.NotEqual(uid, TitleGame.Uid);
        }
    }

    /// <summary>That signs him out, and nothing would lead him back into his account.</summary>
    [Fact]
    public void A_guest_is_offered_no_other_login_while_the_server_is_silent()
    {
        _here.Join();
        using GameDriver driver = _here.Start();
        StartScene.AskWho();
        driver.Server.LostRequests = int.MaxValue;
        BootStatusPanel notice = TitleGame.WaitFor<BootStatusPanel>(driver, 60);
        Assert.False(notice.back.Object.IsActive);
    }

    /// <summary>
    /// The server doesn't answer at first, or his other device has a newer version of the game. Ann's hero isn't his,
    /// and a new one would hide his own.
    /// </summary>
    /// <param name="isHersKnown">The device has her key, and so can put her game aside by itself.</param>
    [Theory]
    [InlineData(true, true)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    [InlineData(false, false)]
    public void Whoever_signs_in_where_somebody_else_has_played_gets_his_own_game_or_has_to_wait(
        bool isReadable,
        bool isHersKnown
    )
    {
        const string Function = "saveGetSnapshot";
        using var there = new TitleGame(_here.Server) { Page = _page };
        Leave(there, "Bob", 5);
        Leave(_here, "Ann", 77);
        if (!isHersKnown)
            _here.Disk.LoseKeys();
        using GameDriver driver = _here.Start();
        if (isReadable)
            (driver.Server.Troubled, driver.Server.LostRequests) = ([Function], 1);
        else
            driver.Server.Instead = new Dictionary<string, string>
            {
                [Function] = """{"ok":true,"data":{"ok":true,"json":"{\"local\":{\"runCount\":\"many\"}}"}}""",
            };
        _page.As("Bob");
        Answer(driver, static question => question.first);
        if (!isReadable)
        {
            BootStatusPanel notice = TitleGame.WaitFor<BootStatusPanel>(driver, 20);
            Assert.Contains("Please update", notice.messageText.Value);
            Assert.True(notice.back.Object.IsActive);
            driver.Server.Instead = null;
            driver.Click(notice.primaryButton);
        }
        driver.StepUntil(static () => Whereabouts.IsInCamp, 60);
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        Assert.Equal((TitleGame.Uid, 5), (save.LocalOwnerUid, save.Local.runCount));
    }

    /// <summary>Fetched twice, it would bring him from his camp into another game.</summary>
    [Fact]
    public void A_save_that_comes_slowly_is_fetched_once()
    {
        const string Function = "saveGetSnapshot";
        Leave(_here, "Bob", 5);
        Leave(_here, "Ann", 77);
        using GameDriver driver = _here.Start();
        (driver.Server.Troubled, driver.Server.LostRequests, driver.Server.DelaySeconds) = ([Function], 1, 12);
        _page.As("Bob");
        Answer(driver, static question => question.first);
        driver.StepUntil(static () => Whereabouts.IsInCamp, 90);
        driver.Run(15);
        Assert.Equal(1, driver.Server.Calls.Count(static call => call is { Function: Function, Status: 200 }));
    }

    /// <summary>The power may fail before he is signed out for good, and he would be taken for a new player.</summary>
    [Fact]
    public void Whoever_signs_out_is_asked_who_he_is_whatever_comes_next()
    {
        using GameDriver driver = _here.Start("dim");
        driver.SignIn();
        bool? isAsked = null;
        Game.Of<IdentityService>().StateChanged += () => isAsked = StartScene.AsksWho;
        driver.Ask(async _ =>
        {
            await Auth.SignOutAndReloadAsync();
            return 0;
        });
        Assert.True(isAsked);
    }

    /// <summary>Whoever has only that one would come into a new account with the first.</summary>
    [Fact]
    public void A_login_of_the_second_provider_is_offered_where_the_server_takes_one()
    {
        SignOut();
        using GameDriver driver = _here.Start();
        driver.Server.Instead = new Dictionary<string, string>
        {
            ["identityListLogins"] = """{"ok":true,"data":{"offeredProviders":["google","apple"]}}""",
        };
        LoginOffer other = TitleGame.WaitFor<GuestQuestion>(driver, 20).Object.NeedInChildren<LoginOffer>();
        driver.StepUntil(() => other.Object.IsActive, 2);
        driver.Click(other);
        // The server behind this answer has no such provider. It would have opened the page of the first one.
        driver.StepUntil(
            () => driver.Server.Calls.Any(static call => call is { Function: "identityBeginLogin", Status: not 200 }),
            5
        );
    }

    /// <summary>The question before them was who he is, and he has answered it.</summary>
    [Fact]
    public void From_new_terms_no_way_leads_back_behind_the_login()
    {
        SignOut();
        using GameDriver driver = _here.Start();
        ThinkBetterOfIt(driver);
        driver.Server.Instead = new Dictionary<string, string>
        {
            ["opsGetTermsConfig"] = """{"ok":true,"data":{"currentTermsVersion":"2"}}""",
        };
        _page.As("Ann");
        Answer(driver, static question => question.first);
        Assert.False(TitleGame.WaitFor<TitleTermsPopupController>(driver, 20).back.Object.IsOn);
    }

    /// <summary>Neither when he links a login nor when he comes back with it.</summary>
    /// <param name="isHeard">The server could take his answer when he gave it.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_agreed_as_a_guest_isnt_shown_the_terms_again(bool isHeard)
    {
        var passage = new AccountPassage();
        Play(driver =>
        {
            if (!isHeard)
                driver.Server.Instead = new Dictionary<string, string>
                {
                    ["authAcceptTerms"] = """{"ok":false,"error":{"code":"INTERNAL"}}""",
                };
            AgreeAsGuest(driver);
            driver.Server.Instead = null;
            _page.As("Ann", isNew: true);
            driver.Click(driver.OpenPopup<LinkAccountPopupController>().googleButton);
        });
        Play(driver =>
        {
            driver.StepUntil(() => IsInWithoutTerms(driver), 30);
            Auth.SignOutAndReloadAsync().Watch("the test");
        });
        Play(driver =>
        {
            _page.As("Ann");
            Answer(driver, static question => question.first);
            driver.StepUntil(() => IsInWithoutTerms(driver), 30);
            driver.Game.Application.Restart("0.Boot");
        });

        void Play(Action<GameDriver> play)
        {
            using GameDriver driver = _here.Start(accounts: passage);
            play(driver);
            driver.StepUntil(() => driver.Game.Application.RestartScene == "0.Boot", 30);
            driver.FinishSaving();
        }

        static bool IsInWithoutTerms(GameDriver driver)
        {
            Assert.Null(driver.Game.Scenes.Find<TitleTermsPopupController>());
            return Whereabouts.IsInCamp && Auth.IsServerSessionReady;
        }
    }

    [Fact]
    public void While_a_key_cant_be_read_no_login_takes_its_place()
    {
        string uid = _here.Join();
        _here.Disk.Delete("identity.json.previous");
        _here.Disk.Unreadable = "identity.json";
        using GameDriver driver = _here.Start("dim");
        _page.As("Ann", isNew: true);
        Assert.Throws<BackendCallException>(() =>
            driver.Ask(_ => Auth.Service.SignInAsync(AuthProviderType.Google, null))
        );
        _here.Disk.Unreadable = null;
        driver.SignIn();
        Assert.Equal(uid, TitleGame.Uid);
        driver.Log.Errors.Clear();
    }

    /// <summary>He closes the page, then takes somebody else's login, and then his own.</summary>
    [Fact]
    public void Whose_key_is_lost_gets_in_with_his_own_login_alone()
    {
        string uid = JoinWithLogin();
        _here.Disk.LoseKeys();
        using (GameDriver driver = _here.Start())
        {
            _page.Visit = static page => page.Press("cancel", "", "");
            Answer(driver, static question => question.first);
            _page.Finish(driver);
            _page.As("Bob", isNew: true);
            Answer(driver, static question => question.first);
            driver.StepUntil(
                () => driver.Game.Scenes.Find<BootStatusPanel>() is { primaryButton.Object.IsActive: true },
                20
            );
            Assert.Equal("There is no saved game for this login.", driver.Find<BootStatusPanel>().messageText.Value);
            Assert.True(AuthManager.IsManualReauthRequired());
            driver.Run(0.4f);
            driver.Click(driver.Find<BootStatusPanel>().back);
            driver.StepUntil(() => driver.Game.Scenes.Find<GuestQuestion>() is not null, 1);
        }
        Assert.Equal("0.Boot", StartScene.Choose(_here.Disk));
        using (GameDriver driver = _here.Start())
        {
            ComeBack(driver);
            Assert.Equal((uid, false), (TitleGame.Uid, AuthManager.IsManualReauthRequired()));
        }
    }

    /// <summary>He closes the game while the page is open, and can't remember his login the next time either.</summary>
    [Fact]
    public void Whoever_begins_anew_after_he_has_looked_for_his_old_account_gets_a_new_one_at_once()
    {
        string uid = JoinWithLogin();
        _here.Disk.LoseKeys();
        using (GameDriver driver = _here.Start())
        {
            _page.Visit = static _ => Task.CompletedTask;
            Answer(driver, static question => question.first);
            _page.Finish(driver);
        }
        using (GameDriver driver = _here.Start())
        {
            Answer(driver, static question => question.second);
            driver.Run(0.4f);
            // He is asked once more whether he leaves his old hero behind.
            driver.Click(driver.Find<GuestQuestion>().first);
            driver.StepUntil(() => driver.Game.Application.RestartScene == "0.Boot", 5);
        }
        using (GameDriver driver = _here.Start())
        {
            AgreeAsGuest(driver);
            Assert.NotEqual(uid, TitleGame.Uid);
        }
    }

    /// <summary>He has signed in on too many others since, or the server has lost its memory.</summary>
    [Fact]
    public void Whose_device_is_no_longer_trusted_is_asked_again()
    {
        string uid = JoinWithLogin();
        using (GameDriver driver = _here.Start("dim"))
        {
            driver.Server.Instead = new Dictionary<string, string>
            {
                ["identitySignInGuest"] = """{"ok":false,"error":{"code":"UNAUTHENTICATED"}}""",
            };
            // In the camp nobody is interrupted for it.
            driver.SignIn();
            driver.FinishSaving();
        }
        Assert.Equal("0.Boot", StartScene.Choose(_here.Disk));
        using (GameDriver driver = _here.Start())
        {
            ComeBack(driver);
            Assert.Equal(uid, TitleGame.Uid);
        }
    }

    static void AgreeAsGuest(GameDriver driver)
    {
        driver.Click(TitleGame.WaitFor<TitleTermsPopupController>(driver, 5).agreeAllAndStartButton);
        driver.StepUntil(static () => Whereabouts.IsInCamp && Auth.IsServerSessionReady, 30);
        driver.Run(5);
    }

    /// <summary>Ann's account was played here, and is still signed in.</summary>
    string JoinWithLogin()
    {
        string uid = _here.Join();
        using GameDriver driver = _here.Start("dim");
        Link(driver);
        driver.FinishSaving();
        return uid;
    }

    /// <summary>Ann's account was played here, and nobody is signed in now.</summary>
    string SignOut()
    {
        string uid = _here.Join();
        using GameDriver driver = _here.Start("dim");
        Link(driver);
        Task left = Auth.SignOutAndReloadAsync();
        driver.StepUntil(() => left.IsCompleted && driver.Game.Application.RestartScene == "0.Boot", 10);
        return uid;
    }

    /// <summary>Somebody has played there at a server elsewhere, which has his save, and has signed out.</summary>
    void Leave(TitleGame machine, string name, int runs)
    {
        machine.Join(server: Elsewhere);
        using GameDriver driver = machine.Start("dim");
        Link(driver, name);
        driver.Find<SaveLoadDataManager>().Local.runCount = runs;
        Task left = Auth.SignOutAndReloadAsync();
        driver.StepUntil(() => left.IsCompleted && driver.Game.Application.RestartScene == "0.Boot", 10);
        driver.FinishSaving();
    }

    /// <summary>He wants to play as a guest, and goes back from the terms to the question.</summary>
    static void ThinkBetterOfIt(GameDriver driver)
    {
        Answer(driver, static question => question.second);
        Assert.True(TitleGame.WaitFor<TitleTermsPopupController>(driver, 5).back.Object.IsOn);
        driver.Press(Key.Escape);
    }

    /// <summary>Somebody has made a login for the account that is played here.</summary>
    void Link(GameDriver driver, string name = "Ann")
    {
        driver.SignIn();
        _page.As(name, isNew: true);
        Auth.PlayerData.SetAuth(driver.Ask(_ => Auth.Service.LinkAsync(AuthProviderType.Google)), null);
    }

    void ComeBack(GameDriver driver)
    {
        _page.As("Ann");
        // For a player who has had a login the gold button is the one to sign in.
        Answer(driver, static question => question.first);
        driver.StepUntil(() => Whereabouts.IsInCamp, 20);
    }

    static void Answer(GameDriver driver, Func<GuestQuestion, Button> answer)
    {
        GuestQuestion question = TitleGame.WaitFor<GuestQuestion>(driver, 20);
        Assert.Equal("Who goes there?", question.headline.Value);
        Assert.False(question.Object.NeedInChildren<LoginOffer>().Object.IsOn);
        // Whichever answer is gold, both keep their places.
        Assert.Equal(
            ["Play as guest", "Sign in"],
            new[] { question.first, question.second }
                .OrderBy(button => driver.PlaceOf(button).X)
                .Select(static button => button.Object.GetInChildren<Text>().Value)
        );
        driver.Click(answer(question));
        driver.Run(0.1f);
    }
}
