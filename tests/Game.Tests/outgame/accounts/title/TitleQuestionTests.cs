/*
 * Plays starts in which the state of an account stops a returning player at the title: closed,
 * suspended, unreadable, to be deleted, gone, or with its key lost. Join makes the account, Start
 * opens a game on the same disk, and Set changes the status on the server while that game runs;
 * the test then steps until a page, a question or the camp is there. Disk and server outlast a
 * single driver, so a later start shows what an earlier one left behind. StartScene.Choose tells
 * from the disk which scene the next start would open. Tests that end with a new account pass the
 * old uid to BeginAnew.
 */
using Engine;
using OutGame.Auth;
using OutGame.Boot;
using Xunit;

/// <summary>Players who have to answer or read something at the title before they come into the camp.</summary>
public sealed class TitleQuestionTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each case, so each has a TitleGame of its own,
    /// and Dispose ends it.
    /// </summary>
    readonly TitleGame _starts = new();

    public void Dispose() => _starts.Dispose();

    /// <summary>Whoever is pardoned meanwhile comes in without a press.</summary>
    [Theory]
    [InlineData(AccountStatusValues.Banned, "Account closed", false)]
    [InlineData(AccountStatusValues.Suspended, "Account suspended", false)]
    [InlineData("odd", "Account not checked", true)]
    public void Whoever_is_banned_is_held_at_the_title_until_he_is_pardoned(string status, string title, bool hasButton)
    {
        // Has to come before Start: without an account the title would show the terms of a new
        // player instead.
        string uid = _starts.Join();
        using GameDriver driver = _starts.Start();
        Set(driver, uid, status);
        driver.StepUntil(() => driver.Game.Scenes.Find<BootStatusPanel>() is not null, 5);
        BootStatusPanel page = driver.Find<BootStatusPanel>();
        // A status that the game doesn't know holds him too, but counts as not checked, and only
        // then is there a button to try again.
        Assert.Equal((title, hasButton), (page.titleText.Value, page.primaryButton.Object.IsActive));
        // This server names nobody whom he could write to.
        Assert.DoesNotContain("Write to us", page.messageText.Value);
        // Closed now, the next start asks first.
        Assert.Equal("0.Boot", StartScene.Choose(_starts.Disk));
        Set(driver, uid, AccountStatusValues.Normal);
        driver.Run(0.3f);
        if (hasButton)
            driver.Click(page.primaryButton);
        // With a button the press asks at once, so 5 seconds do. Without one he waits for the
        // title's own question, which comes once a minute, hence 65.
        driver.StepUntil(() => Whereabouts.IsInCamp, hasButton ? 5 : 65);
        Assert.Equal("1.Game", StartScene.Choose(_starts.Disk));
    }

    [Fact]
    public void Presses_before_anything_is_asked_do_nothing()
    {
        using GameDriver driver = _starts.Start();
        BootStatusPanel page = driver.Find<BootStatusPanel>(alsoInactive: true);
        GuestQuestion question = driver.Find<GuestQuestion>(alsoInactive: true);
        // Neither is shown yet. Both are switched on by hand so that their buttons can be pressed
        // before the title has asked for an answer.
        page.Object.IsOn = question.Object.IsOn = true;
        int presses = 0;
        foreach (Button button in (Button[])[page.primaryButton, page.back, question.first])
        {
            button.Object.IsOn = true;
            button.Clicked += () => presses++;
            button.Press();
        }
        // Shows that the three presses got through. Otherwise the empty error log would prove
        // nothing.
        Assert.Equal(3, presses);
        Assert.Empty(driver.Log.Errors);
    }

    [Fact]
    public void However_often_he_tries_again_the_title_asks_once_a_minute()
    {
        string uid = _starts.Join();
        using GameDriver driver = _starts.Start();
        Set(driver, uid, "odd");
        for (int press = 0; press < 4; press++)
            Press(driver);
        // Lets calls that the presses have set off arrive first, so that they aren't counted in
        // the minute below.
        driver.Run(3);
        int asked = Asked();
        driver.Run(65);
        // In 65 seconds a question a minute falls once or twice, for example at 2 and at 62
        // seconds. If each of the four presses left a repeating question of its own running, there
        // would be at least four.
        Assert.InRange(Asked() - asked, 1, 2);

        int Asked() => driver.Server.Calls.Count(static call => call.Function == "accountStatusGet");
    }

    [Fact]
    public void Whose_account_is_to_be_deleted_may_keep_it()
    {
        string uid = _starts.Join();
        using GameDriver driver = _starts.Start();
        // Here first keeps the account and second lets it go. Where the account is already gone,
        // first begins anew and second only leads back.
        driver.Click(AskAboutDeletion(driver, uid).first);
        driver.StepUntil(() => Whereabouts.IsInCamp, 65);
        Assert.Equal(uid, TitleGame.Uid);
    }

    [Fact]
    public void Whoever_lets_his_account_go_begins_anew()
    {
        string uid = _starts.Join();
        using (GameDriver driver = _starts.Start())
        {
            driver.Click(AskAboutDeletion(driver, uid).second);
            // The game only asks for its restart here. BeginAnew plays it with a new driver, so
            // this one has to be disposed before.
            driver.StepUntil(() => driver.Game.Application.RestartScene is not null, 5);
        }
        BeginAnew(uid);
    }

    /// <summary>Whether he answers or not.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_keeps_his_account_on_another_device_while_he_is_asked_plays_on(bool letsGo)
    {
        string uid = _starts.Join();
        using GameDriver driver = _starts.Start();
        GuestQuestion question = AskAboutDeletion(driver, uid);
        // The question must already be on the screen. With the note saved before the start he
        // wouldn't be asked at all.
        KeepForLogin(uid);
        Set(driver, uid, AccountStatusValues.Normal);
        // If he doesn't answer, the title has to find out by itself, which can take its whole
        // minute. If he lets go, the account must survive that too, so the uid is compared in both
        // cases.
        if (letsGo)
            driver.Click(question.second);
        driver.StepUntil(() => Whereabouts.IsInCamp, 65);
        Assert.Equal((uid, "1.Game"), (TitleGame.Uid, StartScene.Choose(_starts.Disk)));
    }

    [Fact]
    public void Whoever_has_kept_his_account_on_another_device_is_not_asked()
    {
        string uid = _starts.Join();
        using (GameDriver driver = _starts.Start("dim"))
            KeepForLogin(uid);
        // The note leads the next start by way of the title. After he has come through without a
        // question, Choose names the camp.
        Assert.Equal("0.Boot", StartScene.Choose(_starts.Disk));
        using GameDriver next = _starts.Start();
        next.StepUntil(() => Whereabouts.IsInCamp, 10);
        Assert.Equal((uid, "1.Game"), (TitleGame.Uid, StartScene.Choose(_starts.Disk)));
    }

    /// <summary>He has asked for it on another device, and here he is still signed in.</summary>
    [Fact]
    public void Whose_account_is_to_be_deleted_learns_it_also_where_he_starts_in_his_camp()
    {
        string uid = _starts.Join();
        // With a normal status the next start stays in the camp. The 0.Boot further down therefore
        // comes from the changed status.
        using (GameDriver driver = _starts.Start("1.Game"))
        {
            driver.SignIn();
            // Choose reads the disk, so whatever is still being saved has to be written first.
            driver.FinishSaving();
            Assert.Equal("1.Game", StartScene.Choose(_starts.Disk));
        }
        using (GameDriver driver = _starts.Start("1.Game"))
        {
            // Set before SignIn, since a start in the camp doesn't pass the title and learns the
            // status by signing in.
            Set(driver, uid, AccountStatusValues.DeletionRequested);
            driver.SignIn();
            driver.FinishSaving();
            Assert.Equal("0.Boot", StartScene.Choose(_starts.Disk));
            // Before he plays on for nothing.
            driver.StepUntil(() => driver.Game.Application.RestartScene == "0.Boot", 10);
        }
        using (GameDriver driver = _starts.Start())
        {
            driver.Click(TitleGame.WaitFor<GuestQuestion>(driver, 5).first);
            driver.StepUntil(() => Whereabouts.IsInCamp, 10);
            Assert.Equal((uid, "1.Game"), (TitleGame.Uid, StartScene.Choose(_starts.Disk)));
        }
    }

    [Fact]
    public void Whose_account_is_gone_is_asked_once_more_before_he_begins_anew()
    {
        string uid = _starts.Join();
        using (GameDriver driver = _starts.Start())
        {
            Set(driver, uid, AccountStatusValues.Deleted);
            Press(driver);
            // Needs no wait, because Press runs the game on for a moment after its click.
            GuestQuestion question = driver.Find<GuestQuestion>();
            Assert.Equal("Your old save stays on this device.", question.firstText.Value);
            // Declining leads back to the page, whose button brings up the same question object
            // again, so the reference stays good for the last click.
            driver.Click(question.second);
            Press(driver);
            // Neither the page's button nor declining may start a new game, only the first answer.
            Assert.Null(driver.Game.Application.RestartScene);
            driver.Click(question.first);
            driver.StepUntil(() => driver.Game.Application.RestartScene == "0.Boot", 5);
        }
        BeginAnew(uid);
    }

    [Fact]
    public void On_a_full_disk_no_new_game_begins_and_the_title_says_why()
    {
        string uid = _starts.Join();
        using GameDriver driver = _starts.Start();
        Set(driver, uid, AccountStatusValues.Deleted);
        Press(driver);
        // Refuses the disk only now, so that the start and the question aren't disturbed and just
        // the beginning of the new game fails.
        _starts.Disk.CallsLeft = 0;
        driver.Click(driver.Find<GuestQuestion>().first);
        driver.StepUntil(() => driver.Game.Scenes.Find<BootStatusPanel>() is { Object.IsActive: true }, 5);
        Assert.Equal(
            "The disk can't be written to, so no new game was started.",
            driver.Find<BootStatusPanel>().messageText.Value
        );
        Assert.Null(driver.Game.Application.RestartScene);
        // The disk works again and the errors expected so far are dropped. The same presses must
        // now succeed, so the failed try may leave nothing in their way.
        _starts.Disk.CallsLeft = int.MaxValue;
        driver.Log.Errors.Clear();
        Press(driver);
        driver.Click(driver.Find<GuestQuestion>().first);
        driver.StepUntil(() => driver.Game.Application.RestartScene == "0.Boot", 5);
    }

    [Theory]
    [InlineData("", "This account was closed for breaking the rules.")]
    [InlineData(
        "help@castle.example",
        "This account was closed for breaking the rules.\nQuestions? Write to us.\nhelp@castle.example"
    )]
    public void A_banned_player_reads_whom_he_can_write_to_if_the_server_names_somebody(string contact, string told)
    {
        using GameDriver driver = _starts.Start("dim");
        // Put straight into the context, without asking the server. An empty contact leaves only
        // the first sentence, any other adds two lines.
        AuthRuntimeContext.Instance.SetAccountStatus(new() { status = AccountStatusValues.Banned, contact = contact });
        Assert.Equal(told, AccountStatusTexts.Of(AuthRuntimeContext.Instance).Body);
        // The contact has to go with the session, or the next account would show it.
        AuthRuntimeContext.Instance.ClearSession();
        Assert.Equal("", AuthRuntimeContext.Instance.AccountContact);
    }

    [Fact]
    public void Whose_key_is_lost_can_begin_anew_and_keeps_his_old_save()
    {
        string uid = _starts.Join();
        _starts.Disk.LoseKeys();
        // In the camp nobody is interrupted for it.
        using (GameDriver driver = _starts.Start("1.Game"))
        {
            // Signing in and saving have to go through without a question. The lost key shows only
            // in the scene that the next start chooses.
            driver.SignIn();
            driver.FinishSaving();
        }
        Assert.Equal("0.Boot", StartScene.Choose(_starts.Disk));
        using (GameDriver driver = _starts.Start())
        {
            Press(driver);
            GuestQuestion question = driver.Find<GuestQuestion>();
            Assert.Equal("Your old save stays on this device.", question.firstText.Value);
            // He may try again first, with the same result.
            driver.Click(question.second);
            Press(driver);
            driver.Click(question.first);
            driver.StepUntil(() => driver.Game.Application.RestartScene == "0.Boot", 5);
        }
        BeginAnew(uid);
    }

    /// <summary>The title asks him whether he wants to keep it.</summary>
    GuestQuestion AskAboutDeletion(GameDriver driver, string uid)
    {
        // The title must be running, since it is the one that asks. It has 5 seconds to notice the
        // new status.
        Set(driver, uid, AccountStatusValues.DeletionRequested);
        return TitleGame.WaitFor<GuestQuestion>(driver, 5);
    }

    /// <summary>Notes the account as the title does for players with a login, who can come back to it.</summary>
    static void KeepForLogin(string uid) =>
        Assert.True(AccountDeletionRecoveryState.TrySave(uid, AuthProviderType.Google, "", null));

    /// <summary>
    /// Waits for the page's button, clicks it and gives the game 0.3 seconds to react. Callers look
    /// for the result right away, so anything slower needs a StepUntil of its own.
    /// </summary>
    static void Press(GameDriver driver)
    {
        driver.StepUntil(
            () => driver.Game.Scenes.Find<BootStatusPanel>() is { primaryButton.Object.IsActive: true },
            5
        );
        // The castle comes out of the dark first.
        driver.Run(0.3f);
        driver.Click(driver.Find<BootStatusPanel>().primaryButton);
        driver.Run(0.3f);
    }

    /// <summary>
    /// Starts once more on the same disk and checks that he is a new player there: he sees the
    /// terms, gets another uid and owns the local save under it. The driver before has to be
    /// disposed.
    /// </summary>
    void BeginAnew(string uid)
    {
        using GameDriver driver = _starts.Start();
        driver.Click(TitleGame.WaitFor<TitleTermsPopupController>(driver, 3).agreeAllAndStartButton);
        // The camp can open before the server session is ready, and the uid is compared only once
        // both are there.
        driver.StepUntil(() => Whereabouts.IsInCamp && AuthManager.Instance.IsServerSessionReady, 8);
        Assert.NotEqual(uid, TitleGame.Uid);
        Assert.Equal(TitleGame.Uid, driver.Find<SaveLoadDataManager>().LocalOwnerUid);
        // The old save must still be on the disk under another name. It can be set aside with
        // either beginning, so one of them is enough.
        Assert.Contains(_starts.Disk.Names(), static name =>
            name.StartsWith("gameSave.json.left-", StringComparison.Ordinal)
            || name.StartsWith("gameSave.json.of-", StringComparison.Ordinal)
        );
    }

    /// <summary>
    /// Ask waits for the server, so the status holds there when Set returns. The game learns it
    /// only when it next asks.
    /// </summary>
    void Set(GameDriver driver, string uid, string status) => driver.Ask(_ => _starts.Server.SetStatus(uid, status));
}
