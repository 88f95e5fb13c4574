/*
 * Signs guests in while the line to the server is whole, cut, loses an answer or delivers twice.
 * The switches of driver.Server are set just before the step they are to disturb, and the result
 * is read from the uid, the recorded calls, the journal or the log. Uid and the other static state
 * belong to the game that is running, so they are read while its driver is alive.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>How a guest gets his account, on the real server.</summary>
public sealed class BackgroundSignInTests
{
    [Fact]
    public void A_new_player_has_an_account_at_once_and_keeps_it()
    {
        // Both games use this disk, which is how the second one can know the player of the first.
        var disk = new ForgetfulFiles();
        string uid;
        using (GameDriver driver = GameDriver.Start("dim", files: disk))
        {
            // The first answer is lost on its way, and there still is only one account.
            driver.Server.LostAnswers = 1;
            driver.SignIn();
            uid = Uid;
            // The guest sign-in stands here twice because it was sent again after its answer was
            // lost. The calls that need an identity follow only then, once each.
            Assert.Equal(
                "identitySignInGuest identitySignInGuest gameAuthBootstrapUser accountStatusGet",
                Calls(driver)
            );
            Assert.Equal(uid, driver.Ask(BackendClients.Auth.GetMyOpsProfileAsync).uid);
            Assert.True(driver.Ask(BackendClients.Auth.GetMyOpsProfileAsync).isAnonymous);
            Assert.Equal(AccountStatusValues.Normal, driver.Ask(BackendClients.Account.GetAccountStatusAsync).status);
            Assert.Equal((true, true), (DailyResetPolicy.HasServerPolicy, BackendFeatureFlags.IsRunSessionReportReady));
        }
        using (GameDriver driver = GameDriver.Start("dim", files: disk))
        {
            driver.Server.IsCut = true;
            // Nobody waits for this task. The uid has to be there as soon as the call returns,
            // while the line is still cut.
            BackgroundSignIn.SignInAsync();
            // No server is needed to know who plays here.
            Assert.Equal(uid, Uid);
            driver.Run(1);
            // The same sign-in must now get through by itself, as it is not called again.
            driver.Server.IsCut = false;
            driver.StepUntil(() => Calls(driver).Contains("gameAuthBootstrapUser"), maxSeconds: 5);
        }
    }

    [Fact]
    public void After_three_tries_with_pauses_it_is_reported_that_no_account_could_be_made()
    {
        var told = new ToldEvents();
        using GameDriver driver = GameDriver.Start("dim", journal: new(told));
        driver.Server.IsCut = true;
        BackgroundSignIn.SignInAsync();
        driver.StepUntil(() => told.Of("guest_auth_background_result").Any(), 60);
        // Single also fails if the result was reported twice by the time the first report was
        // seen.
        ToldEvent result = told.Of("guest_auth_background_result").Single();
        Assert.Equal(("max_attempts_failed", "3"), (result["reason"], result["attempts"]));
        // With the line cut, three tries without pauses could be over at once. At least six
        // seconds must have passed on the game's clock.
        Assert.True(driver.Game.Clock.RealTime >= 6);
    }

    [Fact]
    public void A_screen_that_fails_is_logged_and_costs_nobody_his_account()
    {
        using GameDriver driver = GameDriver.Start("dim");
        bool isBroken = true;
        Game.Of<IdentityService>().StateChanged += () =>
        {
            if (!isBroken)
                return;
            // Cleared before the throw, since nothing after it would run. Later changes of the
            // state then pass quietly, and exactly one error is logged.
            isBroken = false;
            throw new InvalidOperationException("a broken screen");
        };
        BackgroundSignIn.SignInAsync();
        driver.StepUntil(() => AuthManager.Instance.IsServerSessionReady, maxSeconds: 10);
        Assert.Contains("a broken screen", Assert.Single(driver.Log.Errors));
        // The error was expected, so it is taken out of the log before the driver is disposed.
        driver.Log.Errors.Clear();
    }

    /// <summary>The line delivers each request twice.</summary>
    [Fact]
    public void A_consent_that_arrives_twice_is_taken_once_without_an_error()
    {
        using GameDriver driver = GameDriver.Start("dim");
        driver.SignIn();
        // Set only after the sign-in, so the doubled requests begin with the question for the
        // current terms.
        driver.Server.IsDouble = true;
        string current = driver.Ask(BackendClients.Auth.GetTermsConfigAsync).currentTermsVersion;
        Assert.Equal("1", current);
        var consent = new AuthAcceptTermsRequest { acceptedTermsVersion = current, acceptedPrivacyVersion = "1" };
        Assert.Equal("1", driver.Ask(ct => BackendClients.Auth.AcceptTermsAsync(consent, ct)).acceptedTermsVersion);
        Assert.Equal(current, driver.Ask(BackendClients.Auth.GetMyOpsProfileAsync).termsAcceptedTermsVersion);
        Assert.True(driver.Ask(ct => BackendClients.Startup.GetBadgeSummaryAsync(new(), ct)).ok);
    }

    /// <summary>Otherwise a developer would have to open the cheats by hand at each start.</summary>
    [Fact]
    public void The_developers_channel_is_known_from_the_start()
    {
        var server = new OwnServer();
        using GameDriver driver = GameDriver.Start("dim", server: server);
        driver.SignIn();
        Assert.Equal((true, false), (ReleaseChannelContext.IsResolved, CheatSettings.EnableCheatMenu));
        driver.Ask(async ct =>
        {
            // The mark is set on the server itself, for the uid that is signed in. Until then the
            // channel is resolved, but the cheat menu stays off.
            await server.MarkDeveloper(Uid);
            return await BackendClients.Auth.SetMyReleaseChannelAsync(ct);
        });
        // As at his next start.
        ReleaseChannelContext.Clear();
        driver.SignIn();
        // The channel was cleared before this sign-in, so "dev" can't be left over from the call
        // above.
        Assert.Equal(("dev", true), (ReleaseChannelContext.Channel, CheatSettings.EnableCheatMenu));
    }

    static string? Uid => AuthRuntimeContext.Instance.FirebaseUid;

    /// <summary>
    /// The names stand in the order of the calls, and a call that was repeated stands there again.
    /// </summary>
    static string Calls(GameDriver driver) => string.Join(' ', driver.Server.Calls.Select(call => call.Function));
}
