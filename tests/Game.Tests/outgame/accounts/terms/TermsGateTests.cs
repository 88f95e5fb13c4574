/*
 * Checks when the terms are asked for, what counts as an answer and what becomes of the ticks
 * beside them. The tests start the game through TitleGame, which keeps one disk and one server
 * over several starts, either at the title, where the popup comes by itself, or in the scene
 * "dim", where it is made or opened by hand. RequestDecisionAsync gives a task that ends with the
 * player's decision, or without him if his consent is already known. Where the server has to say
 * something special, Server.Instead replaces its answers by the name of the function.
 */
using Engine;
using OutGame.Auth;
using OutGame.Boot;
using Xunit;

public sealed class TermsGateTests : IDisposable
{
    /// <summary>
    /// Second raises the terms to version 2 and leaves privacy at 1, and Kept reports just these
    /// two versions as accepted. If one is changed, the other has to follow, or the acceptance
    /// would no longer fit.
    /// </summary>
    const string Second =
            """{"ok":true"""
            + ""","data":{"currentTermsVersion":"2","currentPrivacyVersion":"1","currentMarketingVersion":"1"}}""",
        Kept = """{"ok":true,"data":{"termsAcceptedTermsVersion":"2","termsAcceptedPrivacyVersion":"1"}}""";

    readonly TitleGame _starts = new();

    public void Dispose() => _starts.Dispose();

    /// <summary>A returning player isn't interrupted for them: the next start asks.</summary>
    [Theory]
    [InlineData(Second)]
    [InlineData("""{"ok":true,"data":{"currentTermsVersion":"2"}}""")]
    [InlineData("""{"ok":true,"data":{"currentPrivacyVersion":"2"}}""")]
    public void New_terms_are_asked_for_at_the_next_start(string told)
    {
        _starts.Join();
        using (GameDriver driver = _starts.Start("1.Game"))
        {
            driver.Server.Instead = new Dictionary<string, string> { ["opsGetTermsConfig"] = told };
            driver.SignIn();
            GameInitializationManager.Instance.KickPostAuthWarmup("test");
            // He has agreed to the first version, so he goes on playing. The new one shows only in
            // the scene that the next start would choose.
            driver.StepUntil(() => StartScene.Choose(_starts.Disk) == "0.Boot", 20);
        }
        using (GameDriver driver = _starts.Start())
        {
            driver.Server.Instead = new Dictionary<string, string> { ["opsGetTermsConfig"] = Second };
            TitleTermsPopupController terms = TitleGame.WaitFor<TitleTermsPopupController>(driver, 5);
            driver.Click(terms.serviceTerms.checkboxButton);
            // One of the two required ticks isn't enough to start.
            Assert.False(terms.startButton.isPressable);
            driver.Click(terms.privacyPolicy.checkboxButton);
            // This server refuses the second version, so he reads why he is asked again, and his ticks come back.
            driver.Click(terms.startButton);
            driver.StepUntil(() => terms.Object.IsActive, 3);
            Assert.Equal("Your answer couldn't be saved. Please try again.", terms.what.Value);
            Assert.True(terms.serviceTerms.IsChecked);
            Assert.True(terms.privacyPolicy.IsChecked);
            Assert.True(terms.startButton.isPressable);
            // The acceptance and the profile now both answer with the second version, so the same
            // ticks go through at the next press.
            driver.Server.Instead = new Dictionary<string, string>
            {
                ["opsGetTermsConfig"] = Second,
                ["authAcceptTerms"] = Kept,
                ["opsGetMyProfile"] = Kept,
            };
            driver.Run(0.3f);
            driver.Click(terms.startButton);
            driver.StepUntil(() => Whereabouts.IsInCamp, 8);
        }
        Assert.Equal("1.Game", StartScene.Choose(_starts.Disk));
    }

    /// <summary>What this device or the server remembers stands in for what can't be asked.</summary>
    [Theory]
    [InlineData("opsGetTermsConfig", false)]
    [InlineData("opsGetMyProfile", false)]
    [InlineData("", false)]
    [InlineData("opsGetTermsConfig opsGetMyProfile", true)]
    public void Who_has_agreed_is_not_asked_because_a_call_failed(string refused, bool isOnlyLocal)
    {
        // In the last row he hasn't agreed on the server and both calls fail, so the record on
        // this device is the only thing that can speak for him.
        string uid = _starts.Join(agrees: !isOnlyLocal);
        using GameDriver driver = _starts.Start("dim");
        driver.SignIn();
        string own =
            $$"""{"firebaseUid":"{{uid}}","acceptedTermsVersion":"1" """
            + ""","acceptedPrivacyVersion":"1","acceptedAtUtc":""}""";
        // Written only where the profile can't be read. The record carries the uid of this account
        // and version 1 of both texts, the version that the request below asks about.
        if (refused.Contains("Profile"))
            Game.Of<KeyValueStore>().SetText("player_terms_split_consent_local", own);
        driver.Server.Instead = refused
            .Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .ToDictionary(static name => name, static _ => """{"ok":false,"error":{"code":"INTERNAL"}}""");
        TitleTermsPopupController terms = driver.Open<AuthUiController>().terms;
        // Nobody presses a button here, so Accepted can come only from what is remembered.
        Assert.Equal(TermsGateDecision.Accepted, driver.Ask(_ => terms.RequestDecisionAsync(new("test", "1", false))));
    }

    /// <summary>A new player decides it before he has a save.</summary>
    /// <param name="canTell">Whether this system shows notices at all.</param>
    [Theory]
    [InlineData(Notices.All, true, true, true)]
    [InlineData(Notices.ByDay, true, true, false)]
    [InlineData(Notices.AtNight, true, true, true)]
    [InlineData(Notices.None, true, false, false)]
    [InlineData(Notices.All, false, false, false)]
    public void The_camp_sends_the_notices_that_were_ticked_beside_the_terms(
        Notices wish,
        bool canTell,
        bool byDay,
        bool atNight
    )
    {
        using GameDriver driver = _starts.Start();
        ((TestDesktop)Game.Of<IDesktop>()).CanTell = canTell;
        TitleTermsPopupController terms = TitleGame.WaitFor<TitleTermsPopupController>(driver, 5);
        // Where the system can't show notices the box is hidden. The last row then agrees to
        // everything and still expects both kinds off, since he can't have agreed to what he
        // didn't see.
        Assert.Equal(canTell, terms.eventPush.Object.IsActive);
        Assert.False(terms.eventPush.IsChecked);
        Assert.False(terms.nightEventPush.IsChecked);
        if (wish == Notices.All)
            driver.Click(terms.agreeAllAndStartButton);
        else
        {
            driver.Click(terms.serviceTerms.checkboxButton);
            driver.Click(terms.privacyPolicy.checkboxButton);
            if (wish == Notices.ByDay)
                driver.Click(terms.eventPush.checkboxButton);
            // Only the box for the night is pressed, yet this row expects the notices by day as
            // well: the one brings the other with it.
            if (wish == Notices.AtNight)
                driver.Click(terms.nightEventPush.checkboxButton);
            driver.Click(terms.startButton);
        }
        // The ticks are made before there is a session or a save, and wait in the store meanwhile.
        // Once that key is gone they have been handed on, and the save can be looked at.
        driver.StepUntil(
            () =>
                Whereabouts.IsInCamp
                && AuthManager.Instance.IsServerSessionReady
                && !Game.Of<KeyValueStore>().Has("push_notice_consent_pending_v1"),
            40
        );
        LocalData local = SaveLoadDataManager.Instance.Local;
        Assert.Equal(byDay, local.isNoticeOn);
        Assert.Equal(atNight, local.isNightEventNoticeOn);
        // Leaving the box empty counts as a refusal only where it could be ticked. Without notices
        // on this system he has refused nothing.
        Assert.Equal(canTell && !byDay, PushNotificationConsent.HasUserOptedOut);
    }

    [Fact]
    public void Two_questions_about_the_terms_get_one_answer()
    {
        _starts.Join(agrees: false);
        using GameDriver driver = _starts.Start("dim");
        driver.SignIn();
        TitleTermsPopupController terms = Make(driver);
        // The second question is put while the first is still open. One press has to end both
        // tasks, or the second caller would wait for ever.
        Task<TermsGateDecision> first = terms.RequestDecisionAsync(new("first", "1", false)),
            second = terms.RequestDecisionAsync(new("second", "1", false));
        driver.StepUntil(() => terms.Object.IsActive, 3);
        driver.Run(0.3f);
        driver.Click(terms.agreeAllAndStartButton);
        Assert.Equal(TermsGateDecision.Accepted, driver.Ask(_ => first));
        Assert.Equal(TermsGateDecision.Accepted, driver.Ask(_ => second));
    }

    [Fact]
    public void A_question_about_the_terms_ends_with_its_title()
    {
        using GameDriver driver = _starts.Start();
        Task<TermsGateDecision> asked = TitleGame
            .WaitFor<TitleTermsPopupController>(driver, 5)
            .RequestDecisionAsync(new("test", "1", true));
        bool isTold = false;
        // Listens only from here on, so that lines logged while the title was opening don't count.
        driver.Log.Told = text => isTold |= text.Contains("retry_ui_shown", StringComparison.Ordinal);
        driver.Game.Scenes.Load("ground");
        // With its title gone nobody can answer any more, so the task has to end as Deferred and
        // not stay open.
        Assert.Equal(TermsGateDecision.Deferred, driver.Ask(_ => asked));
        driver.Run(0.2f);
        Assert.Equal((false, false), (isTold, TitleTermsGateRegistry.HasHandler));
    }

    /// <summary>A page is opened only if it is encrypted or lies on the server that is played on.</summary>
    [Theory]
    [InlineData("", "http://game.localhost/terms?language=en-US")]
    [InlineData("https://house.example/rules", "https://house.example/rules")]
    [InlineData("http://house.example/rules", null)]
    [InlineData("file:///etc/passwd", null)]
    public void The_button_beside_the_terms_opens_their_page(string link, string? opened)
    {
        using GameDriver driver = _starts.Start("dim");
        TitleTermsPopupController terms = Make(driver);
        // Without a link the popup keeps its own address, which leads to the terms on the game's
        // server. That one is opened without encryption, while the same kind of address on another
        // house is not.
        if (link.Length > 0)
            terms.serviceTermsUrl = link;
        // The task is dropped on purpose: the question stays unanswered, and only the link button
        // matters.
        _ = terms.RequestDecisionAsync(new("test", "1", true));
        driver.Run(0.3f);
        driver.Click(terms.serviceTerms.linkButton);
        Assert.Equal(opened, ((TestDesktop)Game.Of<IDesktop>()).Opened.SingleOrDefault()?.ToString());
    }

    /// <summary>At the title the game's usual messages can't be shown yet.</summary>
    [Fact]
    public void Without_a_browser_he_reads_the_terms_here_and_what_is_missing_where_they_stand()
    {
        using GameDriver driver = _starts.Start();
        ((TestDesktop)Game.Of<IDesktop>()).HasBrowser = false;
        TitleTermsPopupController terms = TitleGame.WaitFor<TitleTermsPopupController>(driver, 5);
        // Kept for comparison, because the messages below take the place of this text for a while
        // and it has to come back.
        string usual = terms.what.Value;
        driver.Click(terms.serviceTerms.linkButton);
        driver.Run(0.1f);
        Assert.Contains("Play fair.", terms.page.words.Value, StringComparison.Ordinal);
        driver.Press(Key.Escape);
        driver.Run(0.1f);
        // Escape closes the page alone; the terms stay open behind it with their usual text.
        Assert.Equal((false, usual), (terms.page.IsActive, terms.what.Value));
        // The server's own terms can be read inside the game, but a page elsewhere needs a
        // browser, so now he is told that there is none.
        terms.serviceTermsUrl = "https://house.example/rules";
        driver.Click(terms.serviceTerms.linkButton);
        Assert.Equal("No browser was found.", terms.what.Value);
        driver.Click(terms.startButton);
        driver.Run(0.1f);
        Assert.Equal("Please agree to the terms first.", terms.what.Value);
        // The box that is still missing grows for a moment to draw his eye; anything above 1.05 of
        // its size proves that.
        Assert.True(terms.privacyPolicy.checkboxButton.Object.LocalScale.X > 1.05f);
        driver.Run(5);
        Assert.Equal(usual, terms.what.Value);
    }

    [Fact]
    public void A_server_may_name_its_page_and_nothing_else()
    {
        _starts.Join(agrees: false);
        using GameDriver driver = _starts.Start("dim");
        driver.SignIn();
        // Set before the question is put, so that the popup finds the address in the configuration
        // it is given.
        driver.Server.Instead = new Dictionary<string, string>
        {
            ["opsGetTermsConfig"] = """{"ok":true,"data":{"serviceTermsUrl":"https://house.example/rules"}}""",
        };
        TitleTermsPopupController terms = Make(driver);
        _ = terms.RequestDecisionAsync(new("test", "1", false));
        driver.StepUntil(() => terms.Object.IsActive, 3);
        driver.Run(0.3f);
        driver.Click(terms.serviceTerms.linkButton);
        Assert.Equal("https://house.example/rules", $"{((TestDesktop)Game.Of<IDesktop>()).Opened.Single()}");
    }

    /// <summary>The terms without a title.</summary>
    static TitleTermsPopupController Make(GameDriver driver) =>
        driver.Content.Get<Template>("policy-popup").Copy().Get<TitleTermsPopupController>();

    /// <summary>What he ticks beside the terms.</summary>
    public enum Notices
    {
        None,
        ByDay,

        /// <summary>By day too.</summary>
        AtNight,

        /// <summary>With one press for everything.</summary>
        All,
    }
}
