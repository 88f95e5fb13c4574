/*
 * Plays the start of the game through a GameDriver: signing in, the camp, the walk to the gate,
 * the payment and the first room of a run. Start brings a test into a camp whose room stands and
 * whose transition is over; AskForRun goes on from there and presses the button at the gate. The
 * drivers of one test share _disk, so disposing one and starting another plays a restart with the
 * same files. Where the next game has to find what the last one did, FinishSaving comes before the
 * first driver is disposed.
 */
using Engine;
using Xunit;

/// <summary>From the start of the game into a run.</summary>
public sealed class GameBootTests
{
    /// <summary>How much satiety everybody begins with.</summary>
    const int Satiety = 50;

    readonly ForgetfulFiles _disk = new();

    static GameManager Run => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    [Fact]
    public void A_new_player_is_in_his_first_fight_within_seconds()
    {
        using GameDriver driver = Start();
        Assert.Equal(
            (GameManager.GameState.Camp, RoomType.Lobby, true),
            (Run.CurrentState, Run.CurrentRoom.roomData.roomType, Save.CanSave)
        );
        AskForRun(driver);
        driver.StepUntil(static () => Whereabouts.IsInRun, maxSeconds: 10);
        Assert.Equal(
            (Satiety - RunEntry.Price, true, StageType.Prison),
            (Save.Server.satiety, Save.ActiveRun.runInProgress, Save.CurrentStage)
        );
        Assert.InRange(driver.Game.Clock.RealTime, 0, 20);
    }

    [Fact]
    public void Who_is_too_hungry_may_go_away_or_eat_and_walk_through()
    {
        using GameDriver driver = Start();
        driver.Server.IsCut = true;
        Save.Server.satiety = 5;
        AskForRun(driver);
        driver.Run(1);
        driver.Press(Key.Escape);
        driver.Run(0.5f);
        Assert.Equal(
            (GameManager.GameState.Camp, false, 5),
            (Run.CurrentState, Run.InGamePlayPauseCheck(), Save.Server.satiety)
        );
        Grid? before = Run.ActivePlayer.ThisGrid;
        // A step away proves that closing the popup gave the controls back. It also means that
        // AskForRun has to walk up to the gate again.
        driver.Press(Key.S);
        driver.Run(0.5f);
        Assert.NotEqual(before, Run.ActivePlayer.ThisGrid);

        AskForRun(driver);
        driver.Run(1);
        driver.Click(Popups.Get<SatietyChargePopupUI>().AdFreeChargeButton);
        driver.StepUntil(static () => Whereabouts.IsInRun, maxSeconds: 10);
        // He had 5 before, so charge and entry together must leave 5: the one adds what the other
        // takes.
        Assert.Equal(5, Save.Server.satiety);
    }

    [Fact]
    public void What_was_interrupted_is_given_up_and_the_rest_is_there_again()
    {
        using (GameDriver driver = Start())
        {
            AskForRun(driver);
            driver.StepUntil(static () => Whereabouts.IsInRun, maxSeconds: 10);
            Save.Server.starSeed = 70;
            Save.Local.totalPlaySeconds = 500;
            Run.TryChangePlayer(PlayerType.Mage, -1);
            // Writes while the run is still in progress, so disposing the driver right after it
            // plays the interruption.
            driver.FinishSaving();
        }
        using GameDriver next = Start();
        Assert.Equal(
            (GameManager.GameState.Camp, false, PlayerType.Mage),
            (Run.CurrentState, Save.ActiveRun.runInProgress, Run.ActivePlayer.playerType)
        );
        Assert.Equal((70, 500), (Save.Server.starSeed, Save.Local.totalPlaySeconds));
    }

    [Fact]
    public void A_run_that_was_paid_and_never_begun_costs_nothing()
    {
        using (GameDriver driver = Start())
        {
            // Pays without beginning a run, so the next start finds a price that was taken and a
            // run id that was never set.
            Assert.True(Run.RunEntry.TryPay());
            Assert.Equal(Satiety - RunEntry.Price, Save.Server.satiety);
            driver.FinishSaving();
        }
        using GameDriver next = Start();
        Assert.Equal((Satiety, ""), (Save.Server.satiety, Save.ActiveRun.runId));
        next.FinishSaving();
        next.TellAll();
        // The balance is read again after a sync, so a refund that existed only in the local copy
        // would show up here.
        next.Ask(_ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        Assert.Equal(Satiety, Save.Server.satiety);
    }

    [Fact]
    public void A_start_that_fails_is_tried_once_more_and_then_told()
    {
        for (int tries = 0; tries < 2; tries++)
        {
            using GameDriver driver = GameDriver.Start("dim", files: _disk);
            // Without its StageManager the scene cannot start. Both passes fail in this way and
            // share the disk.
            driver.Find<StageManager>().Object.Remove(driver.Find<StageManager>());
            driver.Game.Scenes.Load("1.Game");
            driver.Run(1);
            // With tries at 0 the game asks to be restarted in 1.Game and the overlay stays
            // closed. With tries at 1 it asks for no restart and opens the overlay. Saving stays
            // off both times.
            Assert.Equal((tries == 0 ? "1.Game" : null, false), (driver.Game.Application.RestartScene, Save.CanSave));
            Assert.Equal(tries == 1, driver.Find<NetworkDisconnectOverlayUI>(alsoInactive: true).IsOpen);
            driver.Log.Errors.Clear();
        }
        using GameDriver last = Start();
        Assert.Equal(GameManager.GameState.Camp, Run.CurrentState);
    }

    [Fact]
    public void A_cover_that_comes_while_the_camp_is_being_opened_stops_nobody()
    {
        using GameDriver driver = GameDriver.Start("1.Game", files: _disk);
        driver.SignIn();
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        CoverImage dark = covers.transitionEffects.Find(static one => one.type == TransitionType.Fade).image;
        driver.StepUntil(() => dark.tint.A < 0.5f, maxSeconds: 10);
        // The first cover is more than half gone by now, and a second one is laid over it before
        // the camp has been reported as open.
        covers.TransitionOnly(null);
        driver.StepUntil(() => !covers.IsCovered, maxSeconds: 10);
        driver.Run(0.1f);
        Assert.True(Whereabouts.IsHome);
    }

    GameDriver Start()
    {
        GameDriver driver = GameDriver.Start("1.Game", files: _disk);
        driver.SignIn();
        // The pattern is also false for a null Run, so the wait may begin before there is a
        // manager.
        driver.StepUntil(() => Run is { CurrentRoom: not null, onTransition: false }, maxSeconds: 10);
        return driver;
    }

    /// <summary>The hero walks to the gate, and the player presses the button that begins a run.</summary>
    static void AskForRun(GameDriver driver)
    {
        // The walk ends with the first popup, or after 20 presses of 0.3 seconds, which is 6
        // seconds of play.
        for (int steps = 0; steps < 20 && UIManager.Instance.CurrentOpenPopup is null; steps++)
        {
            driver.Press(Key.W);
            driver.Run(0.3f);
        }
        driver.Run(0.3f);
        driver.Click(Popups.Get<DungeonEnterPopupUI>().enterButton);
    }
}
