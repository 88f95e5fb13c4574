/*
 * Checks when a requested save reaches the disk, what it contains, and what is left after a
 * refusal, a restart or a power cut. The usual path is to load a SavedGame, change the live state
 * on its manager, ask for a save, and compare the file, the count of writes or a second game
 * opened on the same disk. ForgetfulFiles plays the bad disk: CallsLeft limits how many calls it
 * still takes, and Writes runs code that delays or refuses them. Both must be set before the save
 * they are meant to hit. Tests that need the screen, a fight or a pause run a GameDriver instead.
 */
using System.Runtime.CompilerServices;
using Engine;
using Xunit;

public sealed class WritingTests
{
    /// <summary>
    /// Requests that aren't immediate are gathered and wait for game time, which doesn't pass while
    /// the clock is paused. So the ten requests leave no file at first, and then become one write
    /// that carries the last value, 10.
    /// </summary>
    [Fact]
    public void Any_number_of_requests_make_one_write_once_time_runs()
    {
        using SavedGame game = new SavedGame().Load();
        game.Game.Clock.Pause(this);
        for (int i = 1; i <= 10; i++)
        {
            game.Save.Server.starGem = i;
            game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
            game.Step(0.1f);
        }
        Assert.False(game.Disk.Has("gameSave.json"));
        game.Game.Clock.Release(this);
        game.Step(0.3f);
        Assert.Equal((10, 1), (game.OnDisk().server.starGem, game.Written));

        // A save that can't wait doesn't cancel one that can.
        game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
        // Two more writes must follow the first one, which makes 3: this immediate save, and the
        // waiting one it leaves in place.
        game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        game.Step(0.3f);
        game.Finish();
        Assert.Equal(3, game.Written);
    }

    /// <summary>
    /// The first manager is destroyed with its request still waiting, so the value 1 has to reach
    /// the next manager without any step of the game in between.
    /// </summary>
    [Fact]
    public void The_manager_of_the_next_scene_goes_on_where_the_last_one_ended()
    {
        using SavedGame game = new SavedGame().Load();
        game.Save.Server.starGem = 1;
        game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
        game.Save.Object.Destroy();

        SaveLoadDataManager next = new SceneObject("Next").Add<SaveLoadDataManager>();
        next.InitializeFromLocal();
        Assert.Equal(1, next.Server.starGem);
        next.Server.starGem = 2;
        next.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
        // No step follows the request for 2 either. Quitting has to write it.
        Assert.True(game.Await(Quit()));
        Assert.Equal(2, game.OnDisk().server.starGem);

        // Await wants a task with a result, so this one adds true. An exception from quitting
        // still comes through, as it is awaited here.
        async Task<bool> Quit()
        {
            await game.Game.Application.Quit();
            return true;
        }
    }

    /// <summary>
    /// The gateway is open only while the request is made, so the run must be taken at that moment
    /// and not when the file is written. A run that is left out shows as 0 health in the file,
    /// since 77 was set on the live run alone. The automatic mode takes a run in the prison but not
    /// in the tutorial, while RuntimeAlways takes that one too.
    /// </summary>
    [Theory]
    [InlineData(SaveMode.MetaOnly, StageType.Prison, false)]
    [InlineData(SaveMode.AutoRuntimeIfInRun, StageType.Prison, true)]
    [InlineData(SaveMode.AutoRuntimeIfInRun, StageType.Tutorial, false)]
    [InlineData(SaveMode.RuntimeAlways, StageType.Tutorial, true)]
    public void The_mode_decides_whether_the_live_run_is_saved(SaveMode mode, StageType stage, bool isSaved)
    {
        using SavedGame game = new SavedGame().Load();
        Runs.Begin(game.Save, stage);
        game.Save.Runtime.player1.hp = 77;
        game.Save.Checkpoints.OpenGateway();
        game.Save.SaveCheckpoint(mode, immediate: false);
        game.Save.Checkpoints.CloseGateway();
        Assert.Equal(isSaved ? 77 : 0, game.OnDisk().activeRun.player.currentHp);
    }

    /// <summary>
    /// The restored save says 50 health while the live run still says 1. Writing the owner's name
    /// must not gather the live run over the restored one, though the gateway is open. The
    /// suppression set before it stands for a restore that is still under way.
    /// </summary>
    [Fact]
    public void A_save_that_is_being_put_in_place_keeps_its_own_run()
    {
        using SavedGame game = new SavedGame().Load();
        Runs.Begin(game.Save);
        game.Save.Runtime.player1.hp = 50;
        game.Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        GameSaveData earlier = game.Save.CreateGameDataSnapshot();

        game.Save.Runtime.player1.hp = 1;
        game.Save.SetAutoCommitSuppressed(true);
        game.Save.Checkpoints.OpenGateway();
        game.Save.RestoreGameDataSnapshot(earlier, validate: true);
        game.Save.StampLocalOwnerUid("somebody", writeToDisk: true);
        Assert.Equal(
            (50, "somebody"),
            (game.OnDisk().activeRun.player.currentHp, game.OnDisk().local.lastKnownFirebaseUid)
        );
    }

    /// <summary>
    /// MetaOnly leaves the run out by itself, but a GameManager in the state InRun makes it go
    /// along. With the title showing, the 9 gold stays out of the file and 0 is read.
    /// </summary>
    [Theory]
    [InlineData(GameManager.GameState.InRun, 9)]
    [InlineData(GameManager.GameState.Title, 0)]
    public void While_a_run_is_played_every_save_carries_it(GameManager.GameState state, int gold)
    {
        using SavedGame game = new SavedGame().Load();
        new SceneObject("Game").Add<GameManager>().SetState(state);
        Runs.Begin(game.Save);
        game.Save.Runtime.inventory.gold = 9;
        game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        Assert.Equal(gold, game.OnDisk().activeRun.inventory.gold);
    }

    /// <summary>
    /// Elsewhere the automatic mode is tried with an open gateway. In the camp the stage alone is
    /// enough.
    /// </summary>
    [Fact]
    public void The_camp_is_saved_without_a_gateway()
    {
        using SavedGame game = new SavedGame().Load();
        game.Save.Progress.currentStage = StageType.Camp;
        game.Save.Runtime.player1.hp = 77;
        game.Save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: true);
        Assert.Equal(77, game.OnDisk().activeRun.player.currentHp);
    }

    /// <summary>
    /// Dropped means not made up for later. The first request comes before loading and the second
    /// during suppression, and a whole second after both hindrances are gone there is still no
    /// file.
    /// </summary>
    [Fact]
    public void Requests_that_come_too_early_are_dropped()
    {
        using var game = new SavedGame();
        game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        game.Load();
        game.Save.SetAutoCommitSuppressed(true);
        game.Save.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: false);
        game.Save.SetAutoCommitSuppressed(false);
        game.Step(1);
        game.Finish();
        Assert.False(game.Disk.Has("gameSave.json"));
    }

    /// <summary>
    /// Holds are counted for each holder. Ending an inner hold, taking back what was set aside or
    /// lifting the suppression must not end the outer one.
    /// </summary>
    [Fact]
    public void Nobody_releases_a_save_that_another_holds_back()
    {
        using SavedGame game = new SavedGame().Load();
        using (game.Save.HoldBack())
        {
            using (game.Save.HoldBack()) { }
            game.Save.Checkpoints.SetAside();
            game.Save.Checkpoints.TakeBack();
            game.Save.SetAutoCommitSuppressed(false);
            Assert.False(game.Save.CanSave);
        }
        Assert.True(game.Save.CanSave);
        // This hold has no end: even initializing the manager again doesn't lift it.
        game.Save.HoldBackForGood();
        game.Save.InitializeFromLocal();
        Assert.False(game.Save.CanSave);
    }

    [Fact]
    public void Closing_the_game_waits_for_what_is_still_to_be_written()
    {
        using SavedGame game = new SavedGame().Load();
        game.Save.Server.starGem = 5;
        game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
        Task quitting = game.Game.Application.Quit();
        // ContinueWith gives Await its result. It yields true even if quitting failed, so the
        // proof is the value the next game loads.
        game.Await(quitting.ContinueWith(_ => true, TestContext.Current.CancellationToken));
        using SavedGame next = new SavedGame(game.Disk).Load();
        Assert.Equal(5, next.Save.Server.starGem);
    }

    /// <summary>
    /// The list of errors is compared as a whole. It shows that the listener isn't called for the
    /// refused save, and that its own exception doesn't make the second save count as failed.
    /// </summary>
    [Fact]
    public void A_full_disk_is_told_and_the_next_save_tries_again()
    {
        var disk = new ForgetfulFiles();
        using SavedGame game = new SavedGame(disk).Load();
        game.Save.OnLocalSaved += _ => throw new InvalidOperationException("A listener is no disk.");
        disk.CallsLeft = 1;
        game.Save.SaveGame();
        Assert.False(game.Finish());
        disk.CallsLeft = int.MaxValue;
        game.Save.SaveGame();
        Assert.True(game.Finish());
        Assert.Equal(
            [
                "[save] Save failed: The power is gone.",
                "[save] a listener of OnLocalSaved failed: A listener is no disk.",
            ],
            game.Log.Errors
        );
    }

    [Fact]
    public void A_save_on_the_disk_counts_though_no_copy_of_it_can_be_made()
    {
        using SavedGame game = new SavedGame().Load();
        // Without its fields it refuses all work, and so the copy for listeners fails.
        game.Game.Add((SideWork)RuntimeHelpers.GetUninitializedObject(typeof(SideWork)));
        game.Save.SaveGame();
        Assert.True(game.Finish());
        // A save that counted as refused would be written again by now, and fail in the same way.
        game.Step(seconds: 10);
        Assert.True(game.Finish());
        Assert.StartsWith("[save] a save is on the disk, but", Assert.Single(game.Log.Errors));
    }

    /// <summary>
    /// The writer is shared by both games and keeps the 7 that the disk refused. The second game
    /// loads while the disk still refuses, so the value has to come from the writer.
    /// </summary>
    [Fact]
    public void What_a_full_disk_refused_goes_on_when_the_game_begins_anew()
    {
        var disk = new ForgetfulFiles();
        var writer = new LocalSaveWriter(disk, SaveLoadDataManager.FileName);
        using (var game = new SavedGame(disk))
        {
            game.Game.Add(writer);
            game.Load().Save.SaveGame();
            Assert.True(game.Finish());
            disk.CallsLeft = 1;
            game.Save.Server.starGem = 7;
            game.Save.SaveGame();
            Assert.False(game.Finish());
        }
        using var next = new SavedGame(disk);
        next.Game.Add(writer);
        Assert.Equal(7, next.Load().Save.Server.starGem);
        disk.CallsLeft = int.MaxValue;
        next.Save.SaveGame();
        Assert.True(next.Finish());
        using SavedGame later = new SavedGame(disk).Load();
        // This game isn't given the shared writer, so the 7 it loads shows that the retry reached
        // the disk.
        Assert.Equal(7, later.Save.Server.starGem);
    }

    [Theory]
    [InlineData(false, "save.failed")]
    [InlineData(true, "save.forbidden")]
    public void The_player_is_told_once_why_the_disk_takes_nothing(bool isProtected, string told)
    {
        // The kind of failure picks the text: a denied access gives save.forbidden, and a disk
        // that stops after one call gives save.failed.
        var disk = new ForgetfulFiles();
        using GameDriver driver = GameDriver.Start("ground", files: disk);
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.InitializeFromLocal();
        SystemMessageUI toast = driver.Find<PopupCanvasManager>().systemMessageUI;
        if (isProtected)
            disk.Writes = static () => throw new UnauthorizedAccessException();
        else
            disk.CallsLeft = 1;
        Assert.False(Save());
        driver.StepUntil(() => toast.IsShowing, maxSeconds: 1);
        Assert.Equal(Game.Of<Texts>().Format(told, SaveLoadDataManager.FileName), toast.messageText.Value);
        driver.Run(1);
        driver.Click(toast);
        driver.Run(1);
        // The second refusal is logged like the first one, but must not bring the message up
        // again.
        Assert.False(Save());
        driver.Run(6);
        Assert.False(toast.IsShowing);
        Assert.All(driver.Log.Errors, error => Assert.StartsWith("[save] Save failed", error));
        // The expected errors are cleared and the disk works again before the driver is disposed
        // at the end of the method, since disposing can save too.
        driver.Log.Errors.Clear();
        (disk.CallsLeft, disk.Writes) = (int.MaxValue, null);

        // The disk takes its real time, in which minutes of play can pass.
        bool Save()
        {
            save.SaveGame();
            // The result of this task tells whether the disk took the save. The game is stepped
            // until the task is done, so reading the result doesn't block.
            Task<bool> last = save.SaveToDisk();
            Assert.True(
                SpinWait.SpinUntil(
                    () =>
                    {
                        driver.Step();
                        return last.IsCompleted;
                    },
                    TimeSpan.FromSeconds(30)
                )
            );
            return last.Result;
        }
    }

    /// <summary>
    /// The disk blocks until isFast is set, while ten seconds of play bring 20 requests. One write
    /// hangs, and all later requests share a single one behind it, which carries 20.
    /// </summary>
    [Fact]
    public void On_a_slow_disk_saves_don_t_pile_up()
    {
        // Declared before the game so that it is disposed after it, as a write may still be
        // waiting on it.
        using var isFast = new ManualResetEventSlim();
        using SavedGame game = new SavedGame(new ForgetfulFiles { Writes = isFast.Wait }).Load();
        for (int i = 1; i <= 20; i++)
        {
            game.Save.Server.starGem = i;
            game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
            game.Step(0.5f);
        }
        isFast.Set();
        Assert.Equal((20, 2), (game.OnDisk().server.starGem, game.Written));
    }

    /// <summary>
    /// A finished run is in the file or on its way there when the reset begins to change the live
    /// one. While saving is suppressed, neither the waiting request nor quitting may write the
    /// half-made state over it.
    /// </summary>
    [Fact]
    public void Closing_the_game_while_it_puts_a_run_together_keeps_the_one_in_the_file()
    {
        using SavedGame game = new SavedGame(new ForgetfulFiles { Writes = () => Thread.Sleep(100) }).Load();
        Runs.Begin(game.Save);
        game.Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
        game.Save.SetAutoCommitSuppressed(true);
        game.Save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        game.Step(1);
        game.Await(game.Game.Application.Quit().ContinueWith(_ => true, TestContext.Current.CancellationToken));
        using SavedGame next = new SavedGame(game.Disk).Load();
        Assert.Equal((true, "run"), (next.Save.ActiveRun.runInProgress, next.Save.ActiveRun.runId));
    }

    /// <summary>
    /// Nothing asks for a save after the health is set to 33, and no step follows. Disposing the
    /// driver must save the fight and wait for the slow disk.
    /// </summary>
    [Fact]
    public void A_game_that_is_thrown_away_in_a_fight_has_saved_it()
    {
        var disk = new ForgetfulFiles { Writes = () => Thread.Sleep(100) };
        using (GameDriver driver = GameDriver.Start("ground", files: disk))
        {
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            save.InitializeFromLocal();
            Runs.Begin(save);
            driver.Manager<GameManager>().SetState(GameManager.GameState.InRun);
            driver.Run(1);
            driver.Put<Player>("warrior", 4, 4).HealthSystem.SetCurrentHealth(33, 0);
        }
        using SavedGame next = new SavedGame(disk).Load();
        Assert.Equal((true, 33), (next.Save.ActiveRun.runInProgress, next.Save.Runtime.player1.hp));
    }

    /// <summary>A minimised game takes no step, and may never be seen again.</summary>
    [Fact]
    public void A_minimised_game_has_saved_its_fight()
    {
        var disk = new ForgetfulFiles();
        using GameDriver driver = GameDriver.Start("ground", files: disk);
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.InitializeFromLocal();
        Runs.Begin(save);
        driver.Manager<GameManager>().SetState(GameManager.GameState.InRun);
        Player hero = driver.Put<Player>("warrior", 4, 4);
        driver.Run(1);
        hero.HealthSystem.SetCurrentHealth(33, 0);
        driver.Game.Application.SetPaused(true);
        driver.Rest();
        // The driver is disposed only at the end of the method, so the 33 health must come from
        // the save that pausing started.
        LocalSaveWriter.Instance.FinishWriting();
        using SavedGame next = new SavedGame(disk).Load();
        Assert.Equal((true, 33), (next.Save.ActiveRun.runInProgress, next.Save.Runtime.player1.hp));
    }

    /// <summary>
    /// The missing item list makes gathering the live run fail. The save then keeps the run as it
    /// last was, and still writes the 7 star gems.
    /// </summary>
    [Fact]
    public void A_broken_hero_keeps_nobody_from_saving()
    {
        using SavedGame game = new SavedGame().Load();
        new SceneObject("Game").Add<GameManager>().SetState(GameManager.GameState.InRun);
        Runs.Begin(game.Save);
        (game.Save.Server.starGem, game.Save.Runtime.inventory.items) = (7, null); // As broken as it gets.
        game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        Assert.Equal((7, true), (game.OnDisk().server.starGem, game.OnDisk().activeRun.runInProgress));
        Assert.All(game.Log.Errors, error => Assert.StartsWith("[save] the run is saved as it last was", error));
        Assert.NotEmpty(game.Log.Errors);
    }

    /// <summary>
    /// Odd saves carry a name of 5,000,000 letters and even ones an empty name, so a short one
    /// could overtake the long one before it. Listeners must still hear 1 to 10 in order, with none
    /// left out.
    /// </summary>
    [Fact]
    public void Listeners_hear_the_newest_save_last()
    {
        using SavedGame game = new SavedGame().Load();
        var heard = new List<int>();
        game.Save.OnLocalSaved += saved => heard.Add(saved.server.starGem);
        for (int i = 1; i <= 10; i++)
        {
            game.Save.Server.starGem = i;
            // Every other one takes much longer to read.
            game.Save.Local.lastKnownFirebaseUid = new('u', i % 2 * 5_000_000);
            game.Save.SaveGame();
            game.Step();
        }
        Assert.True(game.Finish());
        Assert.Equal(Enumerable.Range(1, 10), heard);
    }

    [Fact]
    public void What_is_still_on_its_way_to_the_disk_can_be_loaded()
    {
        using SavedGame game = new SavedGame().Load();
        for (int i = 1; i <= 20; i++)
        {
            game.Save.Server.starGem = i;
            game.Save.SaveGame();
            game.Save.LoadGame();
            Assert.Equal(i, game.Save.Server.starGem);
        }
        // The reset isn't written, yet it must win over the twenty saves before it: loading now
        // gives 0 and not 20.
        game.Save.ResetLocalToDefault(validate: true, writeToDisk: false);
        game.Save.LoadGame();
        Assert.Equal(0, game.Save.Server.starGem);
    }

    /// <summary>
    /// JSON has no number for NaN or infinity, so writing them as they are could stop the whole
    /// save. They are set in the stored run and in the live one, and the file says 0.
    /// </summary>
    [Fact]
    public void A_number_that_is_none_keeps_nobody_from_saving()
    {
        using SavedGame game = new SavedGame().Load();
        game.Save.ActiveRun.runtimeKarmaGaugePoints = float.NaN;
        game.Save.Runtime.karmaGaugePoints = float.PositiveInfinity;
        game.Save.SaveGame();
        Assert.Equal(0, game.OnDisk().activeRun.runtimeKarmaGaugePoints);
    }

    [Fact]
    public void No_power_cut_loses_a_finished_save()
    {
        // The fixed seed makes the cuts come at the same places in each run.
        var chance = new Random(11);
        var disk = new ForgetfulFiles();
        // finished is the newest number known to be safe, and next is the one to be saved next.
        int finished = 0,
            next = 1;
        for (int cut = 0; cut < 200; cut++)
        {
            disk.CallsLeft = int.MaxValue;
            using SavedGame game = new SavedGame(disk).Load();
            // A refused save may still have reached the disk. If 4 was finished and 5 was cut off,
            // next is 6 and both 4 and 5 are right.
            Assert.InRange(game.Save.Server.starGem, finished, next - 1);
            // What has once been loaded must not be lost later, so it becomes the new lower bound.
            finished = game.Save.Server.starGem;
            // The upper bound is exclusive, so the cut comes after 1 to 13 calls and can fall
            // within a save or some saves later.
            disk.CallsLeft = chance.Next(1, 14);
            while (true)
            {
                game.Save.Server.starGem = next++;
                game.Save.SaveGame();
                if (!game.Finish())
                    break;
                finished = next - 1;
            }
            disk.Restart(chance);
        }
        Assert.DoesNotContain(disk.Names(), name => name.Contains("broken"));
    }
}
