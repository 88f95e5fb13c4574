/*
 * Starts the game in its boot scene and follows the startup gate to one of two ends: the next
 * scene, or a BootStatusPanel with a button. Tests set the gate's answer with Change before they
 * step the game, then look at the scene, the panel and BootstrapStartupGateContext. Asked counts
 * the requests for the gate, which tells a press that tries again from one that opens a page.
 */
using Engine;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

public sealed class BootSceneControllerTests : IDisposable
{
    readonly OwnServer _server = new();
    readonly GameDriver _driver;

    public BootSceneControllerTests() => _driver = GameDriver.Start("0.Boot", server: _server, language: "en");

    /// <summary>
    /// Looked up on each use, because the panel is there only after the start has been stopped.
    /// Waiting loops use Scenes.Find, which gives null until then.
    /// </summary>
    BootStatusPanel Panel => _driver.Find<BootStatusPanel>();

    public void Dispose() => _driver.Dispose();

    /// <summary>The gate never keeps anybody out by failing.</summary>
    [Theory]
    [InlineData(LineState.Calm, false, 1, StartupGateFailureReason.None)]
    [InlineData(LineState.Slow, false, 4, StartupGateFailureReason.None)]
    [InlineData(LineState.Cut, false, 1, StartupGateFailureReason.NetworkFailed)]
    [InlineData(LineState.Unheard, false, 6, StartupGateFailureReason.NetworkFailed)]
    [InlineData(LineState.Calm, true, 1, StartupGateFailureReason.InvalidResponse)]
    public void A_start_leads_to_the_title(
        LineState line,
        bool isRefusing,
        float seconds,
        StartupGateFailureReason reason
    )
    {
        _driver.Server.Behave(line, slowSeconds: 3);
        _driver.Server.IsRefusing = isRefusing;
        _driver.StepUntil(() => _driver.Game.Scenes.ActiveName == "0.Title", seconds);
        Assert.InRange(_driver.Game.Clock.RealTime, 0, seconds + 0.1);
        // Passed is also the status when the gate couldn't be asked or gave a bad answer. What
        // went wrong is kept only in the FailureReason of the result.
        Assert.Equal(BootstrapFlowStatus.Passed, BootstrapStartupGateContext.Status);
        Assert.Equal(reason, BootstrapStartupGateContext.Result?.FailureReason);
    }

    [Fact]
    public void Maintenance_ends_with_a_press()
    {
        Change("""{"maintenance":true,"retryAfterSeconds":30,"message":"Until eight"}""");
        _driver.StepUntil(() => _driver.Game.Scenes.Find<BootStatusPanel>() is not null, maxSeconds: 2);
        Assert.Equal("Server Maintenance", Panel.titleText.Value);
        Assert.Equal("Until eight", Panel.messageText.Value);
        Assert.Equal("Try again", Panel.primaryButtonLabel.Value);
        Change("{}");
        // Half a second keeps the first retry's request open while RetryBootFlow is called a
        // second time. The two must lead to one request, hence asked + 1.
        _driver.Server.DelaySeconds = 0.5;
        int asked = Asked;
        _driver.Click(Panel.primaryButton);
        _driver.Find<BootSceneController>().RetryBootFlow();
        _driver.StepUntil(() => _driver.Game.Scenes.ActiveName == "0.Title", maxSeconds: 2);
        Assert.Equal(asked + 1, Asked);
    }

    [Theory]
    [InlineData("""{"maintenance":true}""", false, "Server Maintenance", "Try again", null)]
    [InlineData("""{"forceUpdate":true,"message":"Ours"}""", false, "Update needed", "Try again", null)]
    [InlineData(
        """{"forceUpdate":true}""",
        true,
        "Update needed",
        "Update",
        "https://castle.example/news?language=en-US"
    )]
    [InlineData(
        """{"forceUpdate":true,"storeUrl":"https://game.example/"}""",
        false,
        "Update needed",
        "Update",
        "https://game.example/"
    )]
    public void Whoever_is_kept_out_has_a_button_that_does_something(
        string gate,
        bool isElsewhere,
        string title,
        string button,
        string? opened
    )
    {
        // With a server elsewhere the button can lead to that server's news page. Without one, and
        // without a storeUrl, there is no page to open, so the button tries again.
        if (isElsewhere)
            Game.Of<KeyValueStore>().SetText(BackendEndpoints.PrefBaseUrl, "https://castle.example");
        bool isRetryReported = false;
        // The |= keeps a hit once it is found, whatever lines follow.
        _driver.Log.Told = text => isRetryReported |= text.Contains("retry_ui_shown", StringComparison.Ordinal);
        Change(gate);
        _driver.StepUntil(() => _driver.Game.Scenes.Find<BootStatusPanel>() is not null, maxSeconds: 2);
        // An old version isn't offered another try.
        Assert.Equal(gate.Contains("maintenance", StringComparison.Ordinal), isRetryReported);
        Assert.Equal((title, button), (Panel.titleText.Value, Panel.primaryButtonLabel.Value));
        int asked = Asked;
        _driver.Click(Panel.primaryButton);
        _driver.Run(0.1f);
        Assert.Equal(opened, ((TestDesktop)Game.Of<IDesktop>()).Opened.SingleOrDefault()?.ToString());
        Assert.Equal(opened is not null, _driver.Game.Application.IsLeft);
        // A press does one of two things: it opens the page and leaves the game, or it asks the
        // gate exactly once more.
        Assert.Equal(opened is null ? 1 : 0, Asked - asked);
    }

    [Fact]
    public void A_scene_that_does_not_come_can_be_asked_for_again()
    {
        bool isBroken = true;
        // The function reads isBroken each time the scene is built, so changing the variable later
        // mends the scene without defining it again.
        _driver.Game.Scenes.Define("next", () =>
            isBroken ? throw new InvalidOperationException("broken") : SceneObject.Detached("Next")
        );
        // Set before the first step, so the boot already leads to the broken scene.
        _driver.Find<BootSceneController>().titleSceneName = "next";
        _driver.StepUntil(() => _driver.Game.Scenes.Find<BootStatusPanel>() is not null, maxSeconds: 2);
        Assert.Equal("Server Check Failed", Panel.titleText.Value);
        Assert.Equal(BootstrapFlowStatus.Failed, BootstrapStartupGateContext.Status);
        _driver.Log.Errors.Clear();
        // The gate was never the trouble here, and the same button still runs the boot again, now
        // with a scene that loads.
        isBroken = false;
        _driver.Click(Panel.primaryButton);
        _driver.StepUntil(() => _driver.Game.Scenes.ActiveName == "next", maxSeconds: 2);
    }

    /// <summary>The recommendation is noted once a week, and shown to nobody yet.</summary>
    [Theory]
    [InlineData("99.0", 8, true)]
    [InlineData("99.0", 6, false)]
    [InlineData("0.0.1", 8, false)]
    public void A_recommended_version_keeps_nobody(string version, int days, bool isNoted)
    {
        const string Key = "m8.recommendedUpdateLastUtcTicks";
        // 8 days is more than the week between two notes, so the stamp is renewed; 6 days is less,
        // so it stays. Version 0.0.1 isn't newer than the running game and leaves it alone at any
        // age.
        long last = (_driver.Game.Clock.GetUtcNow() - TimeSpan.FromDays(days)).Ticks;
        Game.Of<KeyValueStore>().SetText(Key, $"{last}");
        Change($$"""{"recommendedVersion":"{{version}}"}""");
        _driver.StepUntil(() => _driver.Game.Scenes.ActiveName == "0.Title", maxSeconds: 2);
        Assert.Equal(isNoted, long.Parse(Game.Of<KeyValueStore>().GetText(Key)) > last);
    }

    /// <summary>
    /// Counts from the start of the game, so tests take a number before the press and compare the
    /// difference.
    /// </summary>
    int Asked => _driver.Server.Calls.Count(call => call.Function == "startup-gate-prod.json");

    /// <summary>The server hears of it before the next step, in which the game asks.</summary>
    void Change(string gate) => Task.Run(() => _server.ReplaceStartupGate(gate)).Wait();
}
