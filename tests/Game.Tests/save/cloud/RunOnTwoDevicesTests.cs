using Engine;
using OutGame.Auth;
using Xunit;

/// <summary>A run is left at one device and goes on at the other, or at both.</summary>
public sealed class RunOnTwoDevicesTests : TwoDevices
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_run_goes_on_where_it_was_left_and_never_a_second_time(bool hasFallen)
    {
        Enter();
        Climb(2);
        string run = Save.ActiveRun.runId;
        GoTo(Laptop);
        Assert.Equal((run, 2), Continue());
        Climb(3);
        Driver.Run(60);
        if (hasFallen)
        {
            GiveUp();
        }
        // The disk there still has the second floor.
        GoTo(Home);
        Driver.Run(5);
        Assert.Equal(
            (GameManager.GameState.Camp, null, false, true),
            (Run.CurrentState, Question, Save.ActiveRun.runInProgress, Save.CanSave)
        );
    }

    /// <summary>
    /// The line is slow: the server hears that the run is paid for when its first copy is packed already.
    /// </summary>
    /// <param name="cutAfter">After how many seconds the power fails; 0 when he closes the game.</param>
    /// <param name="hasLine">
    /// Whether the other device can ask the server if the run is paid for. Without a line it knows only the copy.
    /// </param>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(1, false)]
    [InlineData(6, false)]
    public void A_run_that_was_left_at_its_beginning_counts_on_the_other_device(int cutAfter, bool hasLine)
    {
        Driver.Server.DelaySeconds = 1.4;
        Enter();
        Driver.Run(cutAfter);
        if (cutAfter > 0)
            Devices.Stop(Driver);
        else
            Devices.Close(Driver);
        Driver = Start(Laptop);
        if (!hasLine)
        {
            Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
            Devices.Close(Driver);
            Driver = Devices.Start(Laptop);
            Driver.Server.IsCut = true;
        }
        Continue();
        Devices.Clock.Begin += TimeSpan.FromMinutes(20);
        Win();
        Driver.StepUntil(static () => !Save.ActiveRun.runInProgress, 30);
        Driver.Server.IsCut = false;
        Driver.StepUntil(static () => AuthManager.Instance.IsServerSessionReady, 60);
        Driver.TellAll();
        Assert.Equal(500, Driver.Balance("StarSeed"));
    }

    /// <summary>The window stays open for a moment, since the server is still to be told of the run.</summary>
    [Fact]
    public void Nobody_is_hurt_any_more_once_he_has_closed_his_game()
    {
        Enter();
        Driver.WaitForPlay();
        Driver.Press(Key.W);
        Player hero = Run.ActivePlayer;
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        Driver.Put<Enemy>("ghoul", hero.ThisGrid.x + 1, hero.ThisGrid.y);
        Driver.StepUntil(() => Red.LiesOn(hero.ThisGrid), maxSeconds: 3);
        int health = hero.CurrentHp;
        Driver.Server.DelaySeconds = 20;
        Task closed = Driver.Game.Application.Quit();
        Driver.StepUntil(() => closed.IsCompleted, maxSeconds: 5);
        Assert.Equal(health, Save.Runtime.player1.hp);
    }

    [Fact]
    public void What_was_played_without_a_line_counts_more_than_an_older_floor()
    {
        Enter();
        Climb(1);
        Driver.Server.IsCut = true;
        Climb(3);
        GoTo(Laptop);
        int floor = Continue().Floor;
        Assert.InRange(floor, 0, 1);
        Climb(floor + 1);
        GoTo(Home);
        Assert.Equal(3, Continue().Floor);
    }

    /// <summary>The game asks the server first, and the line is slow.</summary>
    [Fact]
    public void Nobody_is_asked_over_his_settings_whether_the_run_goes_on()
    {
        Enter();
        AwaitCopy();
        Devices.Close(Driver);
        Driver = Devices.Start(Home);
        Driver.Server.DelaySeconds = 10;
        Driver.Run(1.5f);
        Driver.Press(Key.Escape);
        Driver.Run(6);
        Assert.IsType<SettingsPopupUI>(UIManager.Instance.CurrentOpenPopup);
        Driver.Press(Key.Escape);
        Driver.StepUntil(static () => Question is not null, 1);
    }

    /// <summary>The question stands on the laptop while he plays on at home.</summary>
    [Fact]
    public void Whoever_answers_late_stands_where_he_is_by_then()
    {
        Enter();
        Climb(1);
        AwaitCopy();
        GameDriver atHome = Driver;
        var passage = new AccountPassage();
        Driver = Start(Laptop, passage);
        Driver.StepUntil(() => Question is not null || Driver.Game.Application.RestartScene is not null, 10);
        if (Driver.Game.Application.RestartScene is not null)
        {
            Devices.Close(Driver);
            Driver = Start(Laptop, passage);
            Driver.StepUntil(() => Question is not null, 10);
        }
        GameDriver onLaptop = Driver;
        Play(atHome);
        Climb(2);
        AwaitCopy();
        Play(onLaptop);
        Driver.Run(1);
        Driver.Click(Question.confirmButton);
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 60);
        // The old game goes on while it closes, and must not save its camp over the run that has come.
        Driver.Run(1);
        Assert.False(Save.CanSave);
        Devices.Close(Driver);
        Driver = Start(Laptop, passage);
        AwaitWords("save.followed", 5);
        Assert.Equal(2, Continue().Floor);
        Devices.Stop(atHome);
    }

    [Fact]
    public void Whoever_has_begun_another_run_elsewhere_hears_no_more_of_the_old_one()
    {
        Enter();
        Climb(2);
        GoTo(Laptop);
        Driver.StepUntil(() => Question is not null, 10);
        Driver.Run(1);
        Driver.GiveUpOldRun();
        Driver.Run(1);
        Enter();
        Climb(1);
        string run = Save.ActiveRun.runId;
        GoTo(Home);
        Assert.Equal((run, 1), Continue());
    }

    /// <summary>From the first floor on: he would pay for a second run, and wonder which one counts.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Whoever_is_on_a_run_on_both_is_told_and_goes_on(int floor)
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        Enter();
        Climb(floor);
        AwaitCopy();
        Play(atHome);
        Enter();
        Climb(floor);
        AwaitWords("run.elsewhere", 40);
        Climb(2);
        Assert.Equal(GameManager.GameState.InRun, Run.CurrentState);
        Devices.Stop(onLaptop);
    }

    /// <summary>
    /// Two devices are in the camp with one gift for the next run, which counts in the first run only.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_run_that_has_begun_elsewhere_is_asked_about_in_an_open_camp(bool goesOn)
    {
        Save.Local.runCount = 5;
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        GoTo(Laptop);
        GameDriver onLaptop = Driver,
            atHome = Start(Home);
        Play(onLaptop);
        Enter();
        string run = Save.ActiveRun.runId;
        AwaitCopy();
        Play(atHome);
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
        ComeBack();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        Devices.Close(Driver);
        Driver = Start(Home);
        if (goesOn)
            Assert.Equal((run, 0), Continue());
        else
        {
            Driver.StepUntil(() => Question is not null, 10);
            Driver.Run(1);
            Driver.GiveUpOldRun();
            Driver.Run(1);
            Enter();
        }
        Assert.Equal(goesOn ? 2 : 0, Save.ActiveRun.inventory.karmaShopPermHp);
        Devices.Stop(onLaptop);
    }

    /// <summary>
    /// The run may go on once. A player who leaves it again was warned, and reads why he isn't asked any more.
    /// </summary>
    [Fact]
    public void A_run_that_may_not_go_on_again_says_so_on_both_devices()
    {
        Enter();
        Climb(1);
        AwaitCopy();
        GoTo(Laptop);
        AwaitQuestion();
        Assert.Contains(
            Game.Of<Texts>().Get("continue.last"),
            Question.descriptionText.Value,
            StringComparison.Ordinal
        );
        Continue();
        foreach (ForgetfulFiles device in (ForgetfulFiles[])[Home, Laptop])
        {
            Devices.Close(Driver);
            var passage = new AccountPassage();
            Driver = Start(device, passage);
            Driver.StepUntil(
                () =>
                    Told == Game.Of<Texts>().Get("continue.none_left")
                    || Driver.Game.Application.RestartScene is not null,
                10
            );
            if (Driver.Game.Application.RestartScene is null)
                continue;
            // With what the other one has sent.
            Devices.Close(Driver);
            Driver = Start(device, passage);
            AwaitWords("continue.none_left", 10);
        }
    }

    [Fact]
    public void The_question_says_whether_he_has_played_elsewhere()
    {
        Enter();
        Climb(1);
        foreach (ForgetfulFiles device in (ForgetfulFiles[])[Laptop, Home])
        {
            GoTo(device);
            Driver.StepUntil(() => Question is not null, 10);
            Assert.Equal(
                device == Laptop,
                Question.descriptionText.Value.EndsWith(
                    Game.Of<Texts>().Get("continue.elsewhere"),
                    StringComparison.Ordinal
                )
            );
        }
    }

    /// <summary>
    /// He was on the laptop while the run stood open at home. So the server has refused the last copy from home, and
    /// got both saves in one.
    /// </summary>
    [Fact]
    public void The_question_names_no_other_device_for_a_run_that_never_left_this_one()
    {
        GoTo(Laptop);
        GoTo(Home);
        Driver.Server.IsCut = true;
        Enter();
        Climb(1);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Devices.Close(Driver);
        Play(atHome);
        Driver.Server.IsCut = false;
        GoTo(Home);
        AwaitQuestion();
        Assert.DoesNotContain(
            Game.Of<Texts>().Get("continue.elsewhere"),
            Question.descriptionText.Value,
            StringComparison.Ordinal
        );
    }

    /// <summary>
    /// The laptop's save is at home already, but the game still waits for the server's word on the old run there.
    /// </summary>
    [Fact]
    public void A_newer_run_from_elsewhere_is_offered_though_he_gives_up_the_old_one_on_a_slow_line()
    {
        GoTo(Laptop);
        GoTo(Home);
        Driver.Server.IsCut = true;
        Enter();
        Climb(1);
        GoTo(Laptop);
        Enter();
        Climb(2);
        string run = Save.ActiveRun.runId;
        Devices.Close(Driver);
        Driver = Devices.Start(Home);
        Driver.Server.Troubled = ["runValidateContinue"];
        Driver.Server.Behave(LineState.Slow, slowSeconds: 60);
        Driver.StepUntil(() => Question is not null, 20);
        Driver.Run(1);
        Driver.GiveUpOldRun();
        Assert.False(GameCloudSaveAdapter.Instance.IsPullCompleted);
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 60);
        GoTo(Home);
        Assert.Equal((run, 2), Continue());
    }

    /// <summary>
    /// The game asks for the laptop's save when he answers. It still waits for that when the run goes on, and gets
    /// nothing.
    /// </summary>
    /// <param name="lost">How many answers get lost.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void A_run_that_goes_on_is_known_elsewhere_before_its_next_floor(int lost)
    {
        GoTo(Laptop);
        GoTo(Home);
        Driver.Server.Troubled = ["savePutCopy"];
        Driver.Server.LostRequests = 99;
        Enter();
        Climb(1);
        string run = Save.ActiveRun.runId;
        GoTo(Laptop);
        Save.Local.runCount = 5;
        GoTo(Home);
        AwaitQuestion();
        Driver.Server.Troubled = ["saveGetSnapshot"];
        Driver.Server.LostAnswers = lost;
        Assert.Equal((run, 1), Continue());
        Assert.False(GameCloudSaveAdapter.Instance.IsPullCompleted);
        Driver.Run(90);
        // The power fails, so no last copy is sent.
        Devices.Stop(Driver);
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(run, Save.Local.serverCopy.fromRun);
    }

    /// <summary>On the laptop he has only seen the cell in which they begin.</summary>
    [Fact]
    public void Whoever_has_had_his_first_lessons_elsewhere_goes_on_with_his_run_in_place_of_them()
    {
        Run.LessonRecords.FinishAll();
        Enter();
        Climb(1);
        string run = Save.ActiveRun.runId;
        Devices.Close(Driver);
        Driver = Devices.Start(Laptop, teaches: true);
        Newcomer.SkipStory(Driver);
        Driver.StepUntil(static () => Run.CurrentState == GameManager.GameState.Tutorial, 5);
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 20);
        GoTo(Laptop);
        Assert.Equal((run, 1), Continue());
    }

    /// <summary>The laptop's lid is closed right after the last blow, and no other copy was due.</summary>
    [Fact]
    public void Nobody_has_to_beat_the_last_boss_again_on_another_device()
    {
        Enter();
        while (!Run.FinalFloor.IsHere)
            Climb(Save.CurrentFloorInStage + 1);
        AwaitCopy();
        Driver.StepUntil(
            static () =>
            {
                UIManager.Instance.ForceCloseAll();
                Run.CurrentRoom?.KillAllEnemies();
                return Run.FinalFloor.IsBossBeaten;
            },
            10
        );
        Driver.Run(0.5f);
        GameDriver asleep = Driver;
        Driver = Start(Laptop);
        // The save from home begins the game anew.
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        Devices.Close(Driver);
        Driver = Devices.Start(Laptop);
        Driver.StepUntil(TransitionCanvasManager.Instance.IsResultPanelVisible, 30);
        Assert.Equal(0, Save.Server.highestNormalStageCleared);
        Devices.Stop(asleep);
    }

    [Fact]
    public void Whoever_comes_back_to_a_run_that_has_ended_elsewhere_is_told_and_led_home_with_what_he_has_won()
    {
        GameDriver atHome = LeaveOn(),
            onLaptop = Driver;
        Play(atHome);
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        Climb(3);
        Play(onLaptop);
        Run.GiveUpFromSettingsToKarmaShop();
        Driver.Run(8);
        Play(atHome);
        AwaitCopy();
        Driver.Press(Key.LeftShift);
        AwaitWords("run.elsewhere", 5);
        Run.MoveToNextFloor();
        Driver.StepUntil(
            () => Told == Game.Of<Texts>().Get("gm_floor_transition_mismatch") && Whereabouts.IsInCamp,
            10
        );
        Driver.Ask(static _ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        Assert.Equal((150, 0), (Save.Server.starSeed, Save.ActiveRun.inventory.karmaShopPermHp));
        Devices.Stop(onLaptop);
    }

    /// <summary>The run is still open at home, where the player goes on for a while.</summary>
    [Fact]
    public void A_run_that_was_given_up_on_one_device_is_over_on_all()
    {
        Enter();
        Climb(1);
        AwaitCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        AwaitQuestion();
        Driver.GiveUpOldRun();
        Driver.Run(5);
        GameDriver onLaptop = Driver;
        Play(atHome);
        Driver.Run(5);
        GoTo(Home);
        Driver.Run(5);
        Assert.Equal(
            (GameManager.GameState.Camp, null, false, true),
            (Run.CurrentState, Question, Save.ActiveRun.runInProgress, Save.CanSave)
        );
        Devices.Stop(onLaptop);
    }
}
