/*
 * Plays the way from the title into the camp for new and returning players, with a good line, a
 * cut one and a sign-in that breaks or hangs. A test steps a GameDriver until something is in
 * sight or the seconds given run out, so these limits are also what the game promises.
 * Server.IsCut breaks the line in the middle of a run. For trouble in the cloud save, the game
 * starts in "dim", gets a stub for ICloudSave and only then loads the title. Second starts on the
 * same disk show what was remembered.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

/// <summary>From the title into the camp, on the real server.</summary>
public sealed class TitleTests : IDisposable
{
    readonly TitleGame _starts = new();

    public void Dispose() => _starts.Dispose();

    /// <summary>A player who wanted to read the second page, too, agreed to everything instead.</summary>
    [Fact]
    public void Back_from_what_the_terms_say_keys_go_on_from_its_eye()
    {
        using GameDriver driver = _starts.Start("0.Boot");
        ((TestDesktop)Game.Of<IDesktop>()).HasBrowser = false;
        // The desktop has no browser here, so the terms are read on a page inside the game, which
        // the keys must enter and leave.
        TitleTermsPopupController terms = TitleGame.WaitFor<TitleTermsPopupController>(driver, 5);
        driver.Press(Key.Space);
        KeyCursor.Instance.Offer(terms.serviceTerms.linkButton!); // This line has a page.
        // Each pair is a key and the button framed after it. Space opens the page and frames its
        // close button, Space again closes it and returns to the eye it was opened from, and Down
        // goes to the eye of the next line.
        foreach (
            (Key key, Button? framed) in new[]
            {
                (Key.Space, terms.page.closeButton),
                (Key.Space, terms.serviceTerms.linkButton),
                (Key.Down, terms.privacyPolicy.linkButton),
            }
        )
        {
            driver.Press(key);
            driver.Run(0.3f);
            Assert.Equal(framed, KeyCursor.Instance.At);
        }
    }

    /// <summary>The guest book comes by itself, or at once with a tap.</summary>
    [Theory]
    [InlineData(true, false, 0.5f)]
    [InlineData(false, false, 1.7f)]
    [InlineData(true, true, 0.5f)]
    public void A_new_player_agrees_to_the_terms_once_and_is_in_his_camp(bool taps, bool isCut, float bookSeconds)
    {
        string? uid;
        using (GameDriver driver = _starts.Start("0.Boot"))
        {
            driver.Server.IsCut = isCut;
            driver.StepUntil(() => driver.Game.Scenes.Find<TitleIndicator>() is { start.Object.IsActive: true }, 2);
            // The castle comes out of the dark.
            driver.Run(0.25f);
            double seen = driver.Game.Clock.RealTime;
            if (taps)
                driver.Tap(new(540, 960));
            driver.StepUntil(() => driver.Game.Scenes.Find<TitleTermsPopupController>() is not null, 2);
            // A tap brings the book within 0.5 seconds, cut line or not. Without one it has 1.7
            // seconds to come by itself.
            Assert.InRange(driver.Game.Clock.RealTime - seen, 0, bookSeconds);
            driver.Run(0.3f);
            if (!isCut)
            {
                // Closed here, the game asks again at its next start.
                driver.StepUntil(() => AuthManager.Instance.IsServerSessionReady, 3);
                driver.FinishSaving();
                Assert.Equal("0.Boot", StartScene.Choose(_starts.Disk));
            }
            // Lets the time he spends reading be left out. Seen at 1.0, pressed at 2.5 and in the
            // camp at 3.5 seconds gives 1.0 + 3.5 - 2.5 = 2.0, which is within the 3 allowed.
            double pressed = driver.Game.Clock.RealTime;
            driver.Click(driver.Find<TitleTermsPopupController>().agreeAllAndStartButton);
            driver.StepUntil(() => Whereabouts.IsInCamp, 3);
            // The waits before the title and after the press, without the time that he takes himself.
            Assert.InRange(seen + driver.Game.Clock.RealTime - pressed, 0, 3);
            driver.Server.IsCut = false;
            // With a cut line he is in the camp before the server knows him or his consent. Both
            // have to be made up for once the line is back, and 90 seconds leave room for later
            // tries.
            driver.StepUntil(() => AuthManager.Instance.IsServerSessionReady && !DeferredTermsConsent.HasPending, 90);
            uid = TitleGame.Uid;
            // Read back from the server, since an empty list of pending consents alone doesn't
            // show that it arrived.
            Assert.Equal("1", driver.Ask(ct => BackendClients.Auth.GetMyOpsProfileAsync(ct)).termsAcceptedTermsVersion);
            driver.FinishSaving();
            Assert.Equal(uid, driver.Find<SaveLoadDataManager>().LocalOwnerUid);
        }
        Assert.Equal("1.Game", StartScene.Choose(_starts.Disk));
        // A restart leads on without a press.
        using GameDriver again = _starts.Start("0.Boot");
        again.StepUntil(() => Whereabouts.IsInCamp, 6);
        Assert.Equal(uid, TitleGame.Uid);
    }

    /// <summary>
    /// Each call between title and camp in turn is cut, and then the line comes back. Without any network the page is
    /// another one, whose button mostly begins the game anew.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Wherever_the_line_is_cut_the_only_button_leads_into_the_camp(bool isOffline)
    {
        _starts.Join(server: isOffline ? "https://game.example" : null);
        int calls;
        using (GameDriver driver = _starts.Start())
        {
            driver.StepUntil(() => Whereabouts.IsInCamp, 6);
            // An undisturbed start tells how many calls there are, and so at how many places the
            // line can be cut.
            calls = driver.Server.Calls.Count;
        }
        Assert.InRange(calls, 5, 50);
        int restarts = 0,
            pressed = 0;
        for (int cut = 0; cut < calls; cut++)
        {
            using GameDriver driver = _starts.Start();
            // With cut at 0 the line goes at once, with 3 after the third call. A start that makes
            // fewer calls ends in the camp instead.
            driver.StepUntil(() => driver.Server.Calls.Count >= cut || Whereabouts.IsInCamp, 10);
            Cut(driver, true);
            // Some cuts don't keep him out, so no button is a good result too.
            driver.StepUntil(() => Whereabouts.IsInCamp || TitleGame.ButtonInSight(driver) is not null, 90);
            Cut(driver, false);
            if (TitleGame.ButtonInSight(driver) is { } button)
            {
                pressed++;
                driver.Run(0.3f);
                driver.Click(button);
            }
            // The line is back before the press, so one press must be enough. It leads into the
            // camp or to a restart, and both count as getting on.
            driver.StepUntil(() => Whereabouts.IsInCamp || driver.Game.Application.RestartScene is not null, 10);
            if (driver.Game.Application.RestartScene is not null)
                restarts++;
        }
        // Guards the loop itself: if hardly any cut brought up a button, the test would pass
        // without having tried it.
        Assert.True(pressed > 3);
        // Restarts are expected only where the device reports no network. With a mere cut there
        // must be none at all.
        Assert.Equal(isOffline, restarts > 0);

        // Offline, the device also reports that it has no network. Otherwise only the calls fail
        // while the network seems to be there.
        void Cut(GameDriver driver, bool isCut)
        {
            driver.Server.IsCut = isCut;
            if (isOffline)
                Game.Of<ServerConnection>().Network = () => isCut ? NetworkReach.None : NetworkReach.LocalNetwork;
        }
    }

    [Fact]
    public void A_consent_that_was_given_without_a_line_is_told_at_a_later_start()
    {
        // Nobody has joined, so he is new and his consent has yet to reach the server.
        using (GameDriver driver = _starts.Start())
        {
            driver.Server.IsCut = true;
            driver.StepUntil(() => TitleGame.ButtonInSight(driver) is not null, 3);
            driver.Run(0.3f);
            driver.Click(TitleGame.ButtonInSight(driver));
            driver.StepUntil(() => Whereabouts.IsInCamp, 10);
            // The consent must be on the disk before this driver ends, because the next start has
            // to send it from there.
            driver.FinishSaving();
        }
        using (GameDriver driver = _starts.Start(StartScene.Choose(_starts.Disk)))
        {
            // He starts right in the camp, so the consent has to be sent after signing in there,
            // without the title's help.
            Assert.Equal("1.Game", driver.Game.Scenes.ActiveName);
            driver.SignIn();
            driver.StepUntil(() => !DeferredTermsConsent.HasPending, 10);
            Assert.Equal("1", driver.Ask(ct => BackendClients.Auth.GetMyOpsProfileAsync(ct)).termsAcceptedTermsVersion);
        }
    }

    /// <summary>A failure that nobody expects is one that can be tried again too.</summary>
    [Fact]
    public void A_sign_in_that_breaks_off_does_not_load_for_ever()
    {
        _starts.Join();
        using GameDriver driver = _starts.Start("dim");
        var cloud = new BrokenCloud();
        // The stub has to be in place before the title loads and signs in, which is why the game
        // starts in "dim".
        driver.Game.Add<ICloudSave>(cloud);
        driver.Game.Scenes.Load("0.Title");
        driver.StepUntil(() => TitleGame.ButtonInSight(driver) is not null, 10);
        cloud.IsBroken = false;
        driver.Run(0.3f);
        driver.Click(TitleGame.ButtonInSight(driver));
        driver.StepUntil(() => Whereabouts.IsInCamp, 10);
    }

    /// <summary>He has read that the server doesn't answer, and it was only slow.</summary>
    [Fact]
    public void A_very_slow_sign_in_lets_him_in_without_a_press()
    {
        _starts.Join();
        using GameDriver driver = _starts.Start("dim");
        var cloud = new SlowCloud();
        driver.Game.Add<ICloudSave>(cloud);
        driver.Game.Scenes.Load("0.Title");
        driver.StepUntil(() => TitleGame.ButtonInSight(driver) is not null, 120);
        // Lets the sign-in that is still waiting finish. Nothing is pressed, so the title has to
        // go on by itself although its button is already in sight.
        cloud.Answer.SetResult();
        driver.StepUntil(() => Whereabouts.IsInCamp, 10);
    }

    /// <summary>
    /// Keeps the pull at boot waiting until the test completes Answer, so signing in neither fails
    /// nor ends.
    /// </summary>
    sealed class SlowCloud : ICloudSave
    {
        public TaskCompletionSource Answer { get; } = new();

        public Task PullAtBootAsync(string currentFirebaseUid, bool isNewAccount, bool preferCloudEvenIfNoRun) =>
            Answer.Task;

        public PullAtBootResult BuildLastPullResult() => new() { fetchSucceeded = true };
    }

    /// <summary>
    /// Fails each pull while IsBroken is set. The flag is read at every call, so the try after the
    /// press succeeds with the same object.
    /// </summary>
    sealed class BrokenCloud : ICloudSave
    {
        public bool IsBroken { get; set; } = true;

        public Task PullAtBootAsync(string currentFirebaseUid, bool isNewAccount, bool preferCloudEvenIfNoRun) =>
            IsBroken ? Task.FromException(new AuthCanceledException("Closed.")) : Task.CompletedTask;

        /// <summary>
        /// Reports success even while broken, so the failure reaches the title only through the
        /// exception of the pull.
        /// </summary>
        public PullAtBootResult BuildLastPullResult() => new() { fetchSucceeded = true };
    }
}
