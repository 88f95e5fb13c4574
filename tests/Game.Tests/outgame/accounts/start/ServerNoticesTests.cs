/*
 * Plays the game scene against an OwnServer, changes what that server says of maintenance,
 * updates, restarts or an account, and checks when the player is told. The constructor signs in
 * and waits for play; after that Change replaces the gate's JSON on the server, and AskBesideGame
 * lets the game read it. The tests then look at the disconnect overlay behind Covers and Page, at
 * the pause and at where its button leads. In the camp a notice opens at once, but it is held back
 * while a run, its unspent reward or an entry already paid for would suffer from a restart.
 */
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

/// <summary>Maintenance, updates and closed accounts, as the real server tells of them while somebody plays.</summary>
public sealed class ServerNoticesTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each case, so a gate or an account that one case
    /// has changed doesn't reach the next.
    /// </summary>
    readonly OwnServer _server = new();
    readonly GameDriver _driver;

    public ServerNoticesTests()
    {
        _driver = GameDriver.Start("1.Game", server: _server, language: "en");
        _driver.SignIn();
        _driver.WaitForPlay();
    }

    /// <summary>
    /// These look up the instance at each use and keep nothing, because a test may start one game
    /// after another and a kept reference would belong to the game before.
    /// </summary>
    static GameManager Run => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static TransitionCanvasManager Covers => TransitionCanvasManager.Instance;
    static NetworkDisconnectOverlayUI Page => Covers.Prompts.networkDisconnectOverlay;

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("""{"maintenance":true}""", "Server Maintenance", "Restart", "0.Boot", null)]
    [InlineData(
        """{"maintenance":true,"maintenanceTitle":"Night","message":"Until eight"}""",
        "Night",
        "Restart",
        "0.Boot",
        null
    )]
    [InlineData(
        """{"minimumVersion":"99","storeUrl":"https://game.example/new"}""",
        "Update needed",
        "Update",
        null,
        "https://game.example/new"
    )]
    // Nothing but a page of the web is opened.
    [InlineData("""{"forceUpdate":true,"storeUrl":"file:///bin/sh"}""", "Update needed", "Restart", "0.Boot", null)]
    public void In_the_camp_a_notice_is_read_at_once(
        string gate,
        string title,
        string button,
        string? scene,
        string? page
    )
    {
        Change(gate);
        _driver.Ask(_ => StartupGateRuntimeMonitor.AskBesideGame());
        _driver.Step();
        Assert.True(Covers.IsNetworkDisconnectOpen);
        Assert.Equal(title, Page.titleText.Value);
        Assert.Equal(button, Page.confirmButtonText?.Value);
        // While the notice is open the camp has to stand still behind it.
        Assert.True(Run.InGamePlayPauseCheck());
        _driver.Click(Page.confirmButton);
        _driver.Step();
        // A row expects either a scene or a page. For the web address the button leaves the game,
        // opens that page and sets no restart scene; in the other rows it restarts at 0.Boot, and
        // nothing may have been opened.
        Assert.Equal(scene, _driver.Game.Application.RestartScene);
        Assert.Equal(page is not null, _driver.Game.Application.IsLeft);
        Assert.Equal(page, ((TestDesktop)Engine.Game.Of<Engine.IDesktop>()).Opened.SingleOrDefault()?.ToString());
    }

    /// <summary>Neither a failure nor new content that restarts nobody stops him.</summary>
    [Theory]
    [InlineData("""{"runtimeRevision":9}""", false)]
    [InlineData("""{"maintenance":true}""", true)]
    public void Without_a_clear_answer_he_plays_on(string gate, bool isCut)
    {
        // The first row brings a runtimeRevision alone, which stops nobody. The second would close
        // the game, but the line is cut, so that answer never arrives.
        Change(gate);
        _driver.Server.IsCut = isCut;
        _driver.Ask(_ => StartupGateRuntimeMonitor.AskBesideGame());
        _driver.Run(0.1f);
        Assert.False(Covers.IsNetworkDisconnectOpen || Run.InGamePlayPauseCheck());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_notice_waits_behind_the_result_of_a_run_that_is_paid_and_spent(int karma)
    {
        _driver.BeginRun();
        Change("""{"maintenance":true}""");
        _driver.Ask(_ => StartupGateRuntimeMonitor.AskBesideGame());
        // A second passes in the run, so that a notice that wrongly opened here would be seen.
        _driver.Run(1);
        Assert.False(Covers.IsNetworkDisconnectOpen || Run.InGamePlayPauseCheck());
        Save.Progress.currentFloorInStage = 9;
        KarmaManager.Instance.AddKarmaShopPointsDirect(karma, save: true, emitEvent: true);
        Run.GameClear();
        _driver.StepUntil(() => Covers.IsResultPanelVisible(), maxSeconds: 5);
        _driver.Run(3);
        // The reward has to be in the save while the result is still on the screen, before a
        // notice could restart the game.
        Assert.Equal(StarSeedReward.Amount(1, 10, 1, 1), Save.Server.starSeed);
        Assert.Equal(0, Save.Server.highestNormalStageCleared);
        Assert.False(Covers.IsNetworkDisconnectOpen);
        Confirm();
        _driver.StepUntil(() => Whereabouts.IsInCamp, maxSeconds: 10);
        _driver.Run(3);
        // With no karma there is nothing left to spend, and the notice is open within three
        // seconds of coming home. With 3 points it must still be closed, and opens after the
        // player has gone on from the camp.
        Assert.Equal(karma == 0, Covers.IsNetworkDisconnectOpen);
        // The karma points of this run would be lost if the game began anew before they are spent.
        if (karma > 0)
            Run.ProceedCampToLobby();
        _driver.StepUntil(() => Covers.IsNetworkDisconnectOpen, maxSeconds: 10);
    }

    [Fact]
    public void Between_two_floors_the_next_one_waits_and_is_kept()
    {
        // Asked before the gate changes, so this brings no notice. It does start the minute in
        // which a new floor doesn't ask again, which is why sixty seconds pass below.
        _driver.Ask(_ => StartupGateRuntimeMonitor.AskBesideGame());
        _driver.BeginRun();
        Change("""{"forceRestartRevision":7,"runtimeRestartTitle":"New floors"}""");
        int floor = Save.CurrentFloorInStage;
        // The gate was asked a moment ago.
        _driver.Run(60);
        Run.MoveToNextFloor();
        _driver.StepUntil(() => Covers.IsNetworkDisconnectOpen, maxSeconds: 5);
        _driver.Run(5);
        Assert.Equal("New floors", Page.titleText.Value);
        // The notice comes in the middle of the move: the floor number is already one higher and
        // the run still counts as in progress, while onTransition shows that play on the new floor
        // hasn't begun.
        Assert.Equal(floor + 1, Save.CurrentFloorInStage);
        Assert.True(Run.onTransition);
        Assert.True(Save.ActiveRun.runInProgress);
    }

    /// <summary>The game was closed in the midst of it before, or it is of a kind that never goes on.</summary>
    [Theory]
    [InlineData(GameModeType.Normal, true)]
    [InlineData(GameModeType.Stardust, false)]
    public void Between_two_floors_nobody_is_stopped_whose_run_would_be_lost(GameModeType mode, bool wasContinued)
    {
        _driver.BeginRun();
        Save.Progress.gameMode = mode;
        // The rows give one reason each: a Normal run whose continue is used up, and a Stardust
        // run whose continue isn't.
        Save.ActiveRun.continueUsed = wasContinued;
        Change("""{"maintenance":true}""");
        _driver.Ask(_ => StartupGateRuntimeMonitor.AskBesideGame());
        Run.MoveToNextFloor();
        _driver.StepUntil(static () => Whereabouts.IsInRun, maxSeconds: 10);
        Assert.False(Covers.IsNetworkDisconnectOpen);
        // The test doesn't ask the gate again. Coming back to the camp has to be enough for the
        // notice to open.
        Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        _driver.StepUntil(static () => Covers.IsNetworkDisconnectOpen, maxSeconds: 10);
    }

    /// <summary>The gate is still opening for him.</summary>
    [Fact]
    public void Whoever_has_paid_for_a_run_comes_into_it_before_a_notice()
    {
        _driver.Find<StairGate>().OpenEntry(Run.ActivePlayer);
        DungeonEnterPopupUI entry = Popups.Get<DungeonEnterPopupUI>();
        // The popup has to be open and its canvas group unlocked before the click, or the press
        // would come too early.
        _driver.StepUntil(() => entry is { IsOpen: true, canvasGroup.isLocked: false }, maxSeconds: 5);
        _driver.Click(entry.enterButton);
        // Told right after the click, while the run hasn't begun yet. The camp alone would be a
        // safe point, so the entry under way is what has to hold the notice back.
        ServerNotices.Instance.TellAtSafePoint(static () => { });
        _driver.StepUntil(static () => Whereabouts.IsInRun, maxSeconds: 15);
        Assert.False(ServerNotices.Instance.IsShown);
    }

    [Fact]
    public void Whoever_is_banned_in_a_run_learns_it_when_he_comes_home()
    {
        _driver.BeginRun();
        string uid = AuthRuntimeContext.Uid;
        // The test changes the account on the server only and never asks about it, so the game has
        // to come upon the ban through its own calls.
        _driver.Ask(_ => _server.SetStatus(uid, AccountStatusValues.Banned));
        Run.GameClear();
        _driver.StepUntil(() => Covers.IsResultPanelVisible(), maxSeconds: 5);
        _driver.Run(3);
        Confirm();
        _driver.StepUntil(() => Covers.IsNetworkDisconnectOpen, maxSeconds: 60);
        Assert.Equal(("Account closed", GameManager.GameState.Camp), (Page.titleText.Value, Run.CurrentState));
        // What the server refuses now it may take when he is allowed back.
        Assert.NotEmpty(DurableOutboundQueue.SnapshotForUid(uid));
    }

    [Fact]
    public void Whose_account_was_deleted_begins_with_a_new_one()
    {
        // Both starts share this disk and this server. The first driver is disposed in between, so
        // the server is wrapped in a LastingServer and stays usable for the second.
        var disk = new ForgetfulFiles();
        using var server = new OwnServer();
        string? gone;
        using (GameDriver driver = GameDriver.Start("1.Game", files: disk, server: new LastingServer(server)))
        {
            driver.SignIn();
            gone = AuthRuntimeContext.Uid;
            // Marks the old save. The second start expects 0, so a 70 there would mean that the
            // deleted account's game was handed on to the new one.
            Save.Server.starSeed = 70;
            driver.WaitForPlay();
            driver.Ask(async _ =>
            {
                await server.SetStatus(gone, AccountStatusValues.Deleted);
                await AuthManager.Instance.ReverifyAccountStatusOnResumeAsync();
            });
            driver.StepUntil(() => Covers.IsNetworkDisconnectOpen, maxSeconds: 2);
            driver.Click(Page.confirmButton);
            driver.StepUntil(() => driver.Game.Application.RestartScene == "0.Boot", maxSeconds: 5);
        }
        using (GameDriver driver = GameDriver.Start("1.Game", files: disk, server: new LastingServer(server)))
        {
            driver.SignIn();
            Assert.NotEqual(gone, AuthRuntimeContext.Uid);
            Assert.Equal(AccountStatusValues.Normal, AuthRuntimeContext.Instance.AccountStatus);
            Assert.Equal(0, Save.Server.starSeed);
            Assert.Equal(AuthRuntimeContext.Uid, Save.LocalOwnerUid);
            // A sync that succeeds shows that the server knows the new account too, and that it
            // isn't merely written on this device.
            Assert.True(driver.Ask(_ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true)));
        }
    }

    /// <summary>
    /// Tries at every step, since the button may not be active or pressable yet when the panel
    /// appears, and ends when the panel is gone.
    /// </summary>
    void Confirm()
    {
        Engine.Button goOn = Covers.resultPanel.victoryConfirmButton;
        _driver.StepUntil(
            () =>
            {
                if (goOn is { Object.IsActive: true, isPressable: true })
                    _driver.Click(goOn);
                return !Covers.IsResultPanelVisible();
            },
            maxSeconds: 10
        );
    }

    /// <summary>
    /// This changes the server alone; the game learns of it when it next asks.
    /// </summary>
    void Change(string gate) => _driver.Ask(_ => _server.ReplaceStartupGate(gate));
}
