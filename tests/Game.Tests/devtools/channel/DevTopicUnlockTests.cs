/*
 * Checks the hidden gesture that asks the server to put the account on the dev channel. The
 * constructor signs in with a scripted answer and enters the camp. Each test then scripts the next
 * answer, plays the gesture and runs the driver until the answer has had time to arrive. Do turns
 * each word of a gesture into a notification, a change of state or key presses, and the results
 * are read from the channel, the cheat menu and the badge.
 */
using Engine;
using OutGame.Auth;
using Xunit;

public sealed class DevTopicUnlockTests : IDisposable
{
    /// <summary>
    /// Words for Do, split at the spaces. Letters in one word are held together, letters in
    /// separate words come one after the other.
    /// </summary>
    const string Gesture = "copy off on close AD W W S A D";
    const string Switched = """{"ok":true,"data":{"ok":true,"uid":"a","releaseChannel":"dev","previous":"live"}}""";

    readonly ScriptedServer _server = new();
    readonly GameDriver _driver;

    public DevTopicUnlockTests()
    {
        _driver = GameDriver.Start("ground", server: _server);
        // Scripted before the sign-in on the next line, which uses it up.
        _server.Answer("""{"ok":true,"data":{"uid":"a","idToken":"t","expiresInSeconds":3600}}""");
        _driver.Ask(Game.Of<IdentityService>().SignInAnonymouslyAsync);
        // The gesture is made in the camp; the case with "leave" shows that going into a run
        // spoils it.
        GameManager.Instance.SetState(GameManager.GameState.Camp);
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// A developer opens the settings, copies the number of his account, switches vibration off and on, and closes
    /// them. Then he presses A and D together, and W, W, S, A and D one after the other. All of it takes him 12 s at
    /// most.
    /// </summary>
    [Theory]
    [InlineData(Gesture, true)]
    [InlineData("copy copy off copy on close AD W W S A D", true)] // A number is copied by accident.
    [InlineData("copy off on close A AD W W S A D", true)] // The first key of the pair comes a little earlier.
    [InlineData("on copy off on close AD W W S A D", false)]
    [InlineData("copy off close AD W W S A D", false)]
    [InlineData("copy off on close AD W S A D", false)]
    [InlineData("copy off on close W AD W W S A D", false)]
    [InlineData("copy off on close AD W W leave S A D", false)]
    [InlineData("copy off on wait close AD W W S A D", false)]
    public void Only_the_whole_gesture_asks_the_server(string steps, bool isAsked)
    {
        // Scripted in the bad cases too: a request sent by mistake would succeed, and the channel
        // and the menu would give it away.
        _server.Answer(Switched);
        DevTopicUnlockController.NotifySettingsOpened();
        foreach (string step in steps.Split(' '))
            Do(step);
        _driver.Run(0.5f);
        Assert.Equal(isAsked, _driver.Server.Calls.Any(call => call.Function == "opsSetMyReleaseChannel"));
        Assert.Equal(
            (isAsked ? "dev" : "live", isAsked),
            (ReleaseChannelContext.Channel, CheatSettings.EnableCheatMenu)
        );
        // The badge of a developer is still there after 3 s more, while the refusal in a later
        // test is gone by then.
        _driver.Run(3);
        Assert.Equal(isAsked ? "DEV" : null, Badge);
    }

    /// <summary>The second finger doesn't steer the hero, but counts here.</summary>
    [Fact]
    public void The_directions_can_be_held_on_the_pad()
    {
        _server.Answer(Switched);
        _driver.Open<FixedCanvasManager>();
        _driver.Tap(new(540, 1400)); // Shows the pad.
        VirtualController pad = _driver.Find<VirtualController>();
        DevTopicUnlockController.NotifySettingsOpened();
        foreach (string step in (string[])["copy", "off", "on", "close"])
            Do(step);
        foreach (
            PadKey[] keys in (PadKey[][])
                [
                    [pad.leftButton, pad.rightButton],
                    [pad.upButton],
                    [pad.upButton],
                    [pad.downButton],
                    [pad.leftButton],
                    [pad.rightButton],
                ]
        )
        {
            // Finger numbers begin at 1. For the pair, finger 1 is on the left button and finger 2
            // on the right one before any time passes, so both count as held together.
            for (int i = 0; i < keys.Length; i++)
                _driver.Touch(i + 1, _driver.PlaceOf(keys[i]));
            _driver.Run(0.05f);
            // All fingers go up before the next group, or a second press of the up button would
            // not be a new one.
            for (int i = 0; i < keys.Length; i++)
                _driver.Lift(i + 1, _driver.PlaceOf(keys[i]));
            _driver.Run(0.05f);
        }
        _driver.Run(0.5f);
        Assert.Equal("dev", ReleaseChannelContext.Channel);
    }

    [Fact]
    public void A_player_who_is_no_developer_is_told_so()
    {
        _server.Answer("""{"ok":false,"error":{"code":"SELF_CHANNEL_TOGGLE_DISABLED"}}""", 403);
        Unlock();
        _driver.Run(0.5f);
        Assert.Equal(("dev 승격 비활성", "live"), (Badge, ReleaseChannelContext.Channel));
        _driver.Run(3);
        Assert.Null(Badge);
    }

    [Fact]
    public void Whoever_plays_after_him_can_ask_too()
    {
        // One answer for each of the two requests.
        _server.Answer(Switched).Answer(Switched);
        // Longer than the gesture takes, so that the caches are cleared while the first request is
        // still under way.
        _driver.Server.DelaySeconds = 1;
        Unlock();
        AccountScopedCacheCoordinator.ClearAll(); // Another account plays before the answer is there.
        // By now the first answer is due, at 1 s. It belongs to the account before, so the channel
        // must stay live.
        _driver.Run(1.5f);
        Assert.Equal("live", ReleaseChannelContext.Channel);
        // The request that was dropped must not block a new one.
        Unlock();
        _driver.Run(1.5f);
        Assert.Equal("dev", ReleaseChannelContext.Channel);
    }

    /// <summary>
    /// Null when no text is found under the controller, which is how the tests see that nothing is
    /// shown.
    /// </summary>
    string? Badge => _driver.Find<DevTopicUnlockController>().Object.GetInChildren<Text>()?.Value;

    void Unlock()
    {
        DevTopicUnlockController.NotifySettingsOpened();
        foreach (string step in Gesture.Split(' '))
            Do(step);
    }

    /// <summary>
    /// Each step ends with 0.02 s of play. The whole gesture takes about 0.55 s: 4 notifications of
    /// 0.02, the pair with 0.12 and 5 single keys of 0.07, so only "wait" can exceed the limit.
    /// </summary>
    void Do(string step)
    {
        switch (step)
        {
            case "copy":
                DevTopicUnlockController.NotifyUidCopied();
                break;
            case "off" or "on":
                DevTopicUnlockController.NotifyVibrationChanged(step == "on");
                break;
            case "close":
                DevTopicUnlockController.NotifySettingsClosed();
                break;
            case "leave":
                GameManager.Instance.SetState(GameManager.GameState.InRun);
                break;
            case "wait":
                _driver.Run(12.1f); // The gesture must be done within 12 s.
                break;
            default:
                foreach (char key in step)
                {
                    _driver.KeyDown(Enum.Parse<Key>($"{key}"));
                    _driver.Run(0.05f); // Held on, as people do.
                }
                // Released only once all are down, otherwise A and D would never be held at the
                // same time.
                foreach (char key in step)
                    _driver.KeyUp(Enum.Parse<Key>($"{key}"));
                break;
        }
        _driver.Run(0.02f);
    }
}
