using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>A run is left at one machine and goes on at the other, or at both.</summary>
public sealed class RunOnTwoMachinesTests : TwoMachines
{
    /// <summary>Whether the board is open on which he lays a blessing.</summary>
    static bool IsLaying => PopupCanvasManager.Instance.blessBingoPopupController.view.IsOpen;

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
    /// Whether the other machine can ask the server if the run is paid for. Without a line it knows only the copy.
    /// </param>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(1, false)]
    [InlineData(6, false)]
    public void A_run_that_was_left_at_its_beginning_counts_on_the_other_machine(int cutAfter, bool hasLine)
    {
        Driver.Server.DelaySeconds = 1.4;
        Enter();
        Driver.Run(cutAfter);
        if (cutAfter > 0)
            Machines.Stop(Driver);
        else
            Machines.Close(Driver);
        Driver = Start(Laptop);
        if (!hasLine)
        {
            Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
            Machines.Close(Driver);
            Driver = Machines.Start(Laptop);
            Driver.Server.IsCut = true;
        }
        Continue();
        Machines.Clock.Begin += TimeSpan.FromMinutes(20);
        Win();
        Driver.StepUntil(static () => !Save.ActiveRun.runInProgress, 30);
        Driver.Server.IsCut = false;
        Driver.StepUntil(static () => AuthManager.Instance.IsServerSessionReady, 60);
        Driver.TellAll();
        Assert.Equal(500, Driver.Balance("StarSeed"));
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

    /// <summary>The player has seen the victory, and may have played on since then.</summary>
    [Fact]
    public void A_stage_that_was_won_without_a_line_stays_open_though_he_falls_elsewhere()
    {
        Enter();
        Climb(1);
        Machines.Clock.Begin += TimeSpan.FromMinutes(20);
        Driver.Server.IsCut = true;
        Win();
        Driver.StepUntil(() => !Save.ActiveRun.runInProgress, 30);
        Driver.Run(5);
        GoTo(Laptop);
        Continue();
        GiveUp();
        Driver.Run(5);
        foreach (ForgetfulFiles machine in (ForgetfulFiles[])[Home, Laptop])
        {
            GoTo(machine);
            Assert.Equal(
                (0, 0),
                (
                    Save.Server.highestNormalStageCleared,
                    Driver
                        .Ask(static ct => BackendClients.Save.GetSnapshotAsync(ct))
                        .serverFields.highestNormalStageCleared
                )
            );
        }
    }

    /// <summary>
    /// At home he can't go on with the run any more, so the sweep takes it for one that nobody plays.
    /// </summary>
    [Fact]
    public void A_stage_that_was_won_without_a_line_stays_open_though_he_sweeps_elsewhere()
    {
        Enter();
        WinLater();
        GoTo(Home);
        Enter();
        Climb(1);
        GoTo(Laptop);
        Continue();
        AwaitCopy();
        Driver.Server.IsCut = true;
        WinLater();
        GoTo(Home);
        Sweep();
        GoTo(Laptop);
        Driver.TellAll();
        Driver.Run(5);
        Assert.Equal(1, Save.Server.highestNormalStageCleared);
    }

    /// <summary>
    /// As long as the map stands open on the laptop, its camp can't follow and ask him about the run.
    /// </summary>
    [Fact]
    public void A_run_that_he_plays_at_home_goes_on_though_he_sweeps_on_a_map_that_he_had_left_open()
    {
        Enter();
        WinLater();
        GoTo(Laptop);
        Driver.WaitForPlay();
        Driver.OpenPopup<CampaignStageSelectionPopupUI>();
        GameDriver onLaptop = Driver;
        Driver = Start(Home);
        Enter();
        Climb(2);
        AwaitCopy();
        GameDriver atHome = Driver;
        Play(onLaptop);
        ComeBack();
        Driver.Run(3);
        Sweep();
        Play(atHome);
        WinLater();
        Assert.Equal(1, Save.Server.highestNormalStageCleared);
        Machines.Stop(onLaptop);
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
            Machines.Close(Driver);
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
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 20);
        // The old game goes on while it closes, and must not save its camp over the run that has come.
        Driver.Run(1);
        Assert.False(Save.CanSave);
        Machines.Close(Driver);
        Driver = Start(Laptop, passage);
        AwaitWords("save.followed", 5);
        Assert.Equal(2, Continue().Floor);
        Machines.Stop(atHome);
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
        Machines.Stop(onLaptop);
    }

    /// <summary>
    /// Two machines are in the camp with one gift for the next run, which counts in the first run only.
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
        Machines.Close(Driver);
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
        Machines.Stop(onLaptop);
    }

    /// <summary>
    /// The run may go on once. A player who leaves it again was warned, and reads why he isn't asked any more.
    /// </summary>
    [Fact]
    public void A_run_that_may_not_go_on_again_says_so_on_both_machines()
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
        foreach (ForgetfulFiles machine in (ForgetfulFiles[])[Home, Laptop])
        {
            Machines.Close(Driver);
            var passage = new AccountPassage();
            Driver = Start(machine, passage);
            Driver.StepUntil(
                () =>
                    Told == Game.Of<Texts>().Get("continue.none_left")
                    || Driver.Game.Application.RestartScene is not null,
                10
            );
            if (Driver.Game.Application.RestartScene is null)
                continue;
            // With what the other one has sent.
            Machines.Close(Driver);
            Driver = Start(machine, passage);
            AwaitWords("continue.none_left", 10);
        }
    }

    [Fact]
    public void The_question_says_whether_he_has_played_elsewhere()
    {
        Enter();
        Climb(1);
        foreach (ForgetfulFiles machine in (ForgetfulFiles[])[Laptop, Home])
        {
            GoTo(machine);
            Driver.StepUntil(() => Question is not null, 10);
            Assert.Equal(
                machine == Laptop,
                Question.descriptionText.Value.EndsWith(
                    Game.Of<Texts>().Get("continue.elsewhere"),
                    StringComparison.Ordinal
                )
            );
        }
    }

    /// <summary>
    /// The hero whom he has left standing at home may fall meanwhile. That takes nothing from what he wins on the
    /// laptop.
    /// </summary>
    [Theory]
    [InlineData("home falls, laptop wins", "x500 x50", 500)]
    [InlineData("home falls, laptop falls", "x100", 150)]
    [InlineData("laptop falls, home falls", null, 150)]
    [InlineData("laptop wins, home falls", null, 500)]
    [InlineData("laptop wins, home wins", null, 500)]
    public void A_run_that_ends_on_two_machines_pays_its_better_end_once(string ends, string? shown, int seeds)
    {
        GameDriver atHome = LeaveOn(),
            onLaptop = Driver;
        Climb(3);
        Machines.Clock.Begin += TimeSpan.FromMinutes(20);
        foreach (string end in ends.Split(", "))
        {
            Play(end.StartsWith("home", StringComparison.Ordinal) ? atHome : onLaptop);
            if (end.EndsWith("falls", StringComparison.Ordinal))
                Run.GiveUpFromSettingsToKarmaShop();
            else
                Win();
            Driver.Run(8);
        }
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        if (shown is null)
            Assert.Equal(
                (false, Game.Of<Texts>().Get("gm_continue_authority_mismatch")),
                (covers.IsResultPanelVisible(), Told)
            );
        else
            Assert.Equal(
                shown,
                string.Join(
                        ' ',
                        covers
                            .resultPanel.victoryRewardSlots.Concat(covers.resultPanel.defeatRewardSlots)
                            .Where(static slot => slot.Object.IsOn)
                            .Select(static slot => slot.amountText.Value)
                    )
                    .Trim()
            );
        Driver.Ask(static _ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        Assert.Equal((seeds, seeds == 500 ? 350 : 300), (Save.Server.starSeed, Save.Server.starGem));
        Machines.Stop(Driver == atHome ? onLaptop : atHome);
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
        Machines.Stop(onLaptop);
    }

    /// <param name="isEarly">Whether he has bought it before he came back to the run that has ended.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_he_has_bought_for_the_next_run_elsewhere_stays_when_the_last_one_ends_here(bool isEarly)
    {
        Driver.WaitForPlay();
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        GameDriver atHome = LeaveOn(),
            onLaptop = Driver;
        GiveUp();
        Run.Waking.Come(hasFallen: true);
        Driver.Run(8);
        if (isEarly)
            Buy();
        Play(atHome);
        AwaitCopy();
        Driver.Press(Key.LeftShift);
        AwaitWords("run.elsewhere", 5);
        Run.MoveToNextFloor();
        Driver.StepUntil(static () => Whereabouts.IsInCamp, 10);
        if (!isEarly)
        {
            Play(onLaptop);
            Buy();
            Play(atHome);
        }
        ComeBack();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        GoTo(Home);
        Assert.Equal(3, Save.ActiveRun.inventory.karmaShopPermHp);
        Machines.Stop(onLaptop);

        void Buy()
        {
            Save.ActiveRun.inventory.karmaShopPermHp = 3;
            SendCopy();
        }
    }

    /// <param name="falls">Whether his hero falls here, too. Otherwise he closes the game.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_he_has_bought_elsewhere_stays_though_he_has_heard_of_that_in_the_old_run(bool falls)
    {
        GameDriver atHome = LeaveOn(),
            onLaptop = Driver;
        GiveUp();
        Run.Waking.Come(hasFallen: true);
        Driver.Run(8);
        Save.ActiveRun.inventory.karmaShopPermHp = 3;
        SendCopy();
        Play(atHome);
        AwaitCopy();
        Driver.Press(Key.LeftShift);
        AwaitWords("run.elsewhere", 5);
        if (falls)
        {
            GiveUp();
            AwaitCopy();
        }
        GoTo(Home);
        Assert.Equal(3, Save.ActiveRun.inventory.karmaShopPermHp);
        Machines.Stop(onLaptop);
    }

    /// <summary>
    /// The laptop stands open in the camp meanwhile. When it is closed, it passes on what the server has of his run.
    /// </summary>
    /// <param name="isLate">Whether the server has heard by then that the run is over.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nothing_is_lost_in_Hazels_shop_when_the_other_machine_is_closed(bool isLate)
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        GoTo(Laptop);
        GameDriver onLaptop = Driver,
            atHome = Start(Home);
        Play(atHome);
        Enter();
        Climb(1);
        AwaitCopy();
        FallIntoShop(karma: 2);
        if (isLate)
            AwaitCopy();
        Play(onLaptop);
        Machines.Close(onLaptop);
        Play(atHome);
        KarmaManager.Instance.TryBuyStatUpgradeAsync(KarmaShopStatType.Attack);
        ComeBack();
        Driver.Run(10);
        Assert.Equal((null, 1), (Driver.Game.Application.RestartScene, Save.Runtime.karmaLevelPoints));
        Run.ProceedCampToLobby();
        Driver.Run(10);
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>The run is still open at home when he has fallen on the laptop and has been to Hazel there.</summary>
    [Fact]
    public void Hazel_sells_nothing_a_second_time_for_the_karma_of_the_same_run()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        GameDriver atHome = LeaveOn(),
            onLaptop = Driver;
        FallIntoShop(karma: 2);
        KarmaManager.Instance.TryBuyStatUpgradeAsync(KarmaShopStatType.Attack);
        AwaitCopy();
        Play(atHome);
        Save.Runtime.karmaLevelPoints = 2;
        GiveUp();
        Driver.StepUntil(static () => Whereabouts.IsInCamp, 10);
        Assert.Equal(0, Save.Runtime.karmaLevelPoints);
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 40);
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Machines.Stop(onLaptop);
    }

    /// <summary>
    /// The run stands open on the laptop. The game that was on at home sends it on when it is closed, and goes on with
    /// it at its next start.
    /// </summary>
    [Fact]
    public void What_he_buys_at_home_stays_though_the_run_came_there_with_a_closing_game()
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        Enter();
        Climb(1);
        AwaitCopy();
        Play(atHome);
        GoTo(Home);
        Continue();
        FallAndBuyAttack();
        AwaitCopy();
        Play(onLaptop);
        GiveUp();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 60);
        GoTo(Laptop);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>The laptop stands open in the same run, on a later floor.</summary>
    [Fact]
    public void What_he_buys_after_his_fall_stays_though_he_has_come_further_elsewhere()
    {
        GameDriver atHome = LeaveOn(),
            onLaptop = Driver;
        Climb(2);
        AwaitCopy();
        Play(atHome);
        FallAndBuyAttack();
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Machines.Stop(onLaptop);
    }

    /// <summary>
    /// The run can't go on at home a second time, so the camp stands there. That doesn't mean that it has ended.
    /// </summary>
    [Fact]
    public void What_he_buys_after_a_run_stays_though_he_has_looked_into_the_game_at_home_meanwhile()
    {
        Driver.WaitForPlay();
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        Enter();
        Climb(1);
        GoTo(Laptop);
        Continue();
        Climb(2);
        AwaitCopy();
        GameDriver onLaptop = Driver;
        Driver = Start(Home);
        GoTo(Home);
        Driver.Run(10);
        Machines.Close(Driver);
        Play(onLaptop);
        Climb(3);
        AwaitCopy();
        FallAndBuyAttack();
        GoTo(Laptop);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>
    /// The copy from the end of his run is sent before he comes to Hazel. And a stone of resonance that he lays at home
    /// must not lie ready on the laptop.
    /// </summary>
    [Fact]
    public void What_he_has_bought_is_on_the_laptop_though_the_game_at_home_was_never_closed()
    {
        const float Pause = 15;
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Enter();
        // He plays all the time. After a rest, each press would send another copy.
        for (int i = 0; i < 5; i++)
            Rest();
        FallIntoShop(karma: 1);
        Rest();
        KarmaManager.Instance.TryBuyStatUpgradeAsync(KarmaShopStatType.Attack);
        Save.ActiveRun.inventory.karmaShopPendingResonanceStones = 1;
        Rest();
        Rest();
        Run.ProceedCampToLobby();
        Driver.StepUntil(static () => IsLaying, 10);
        PopupCanvasManager.Instance.blessBingoPopupController.Close();
        AwaitCopy();
        Machines.Stop(Driver);
        Driver = Start(Laptop);
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        GoTo(Laptop);
        Driver.Run(10);
        Assert.Equal((1, false), (Save.ActiveRun.inventory.karmaShopPermAttack, IsLaying));

        void Rest()
        {
            Driver.Run(Pause);
            Driver.Press(Key.LeftShift);
        }
    }

    /// <summary>The server hears of the run only when he is on it, or has won it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_has_spent_his_satiety_elsewhere_reads_why_his_run_does_not_count(bool isOver)
    {
        Driver.WaitForPlay();
        Driver.Ask(static ct =>
            BackendClients.Wallet.SpendSatietyAsync(
                new()
                {
                    amount = Save.Server.satiety - 5,
                    suppressRunIdAssignment = true,
                    idempotencyKey = "elsewhere",
                },
                ct
            )
        );
        Driver.Server.IsCut = true;
        Enter();
        Climb(1);
        if (isOver)
        {
            Win();
            Driver.StepUntil(static () => !Save.ActiveRun.runInProgress, 30);
            Driver.Run(8);
            Assert.Equal((500, 0), (Save.Server.starSeed, Save.Server.highestNormalStageCleared));
        }
        Driver.Server.IsCut = false;
        AwaitWords(isOver ? "run.reward_refused" : "refused.ERR_NOT_ENOUGH_SATIETY", 40);
        Driver.Run(8);
        Assert.Equal(
            (0, -1, 5, false),
            (
                Save.Server.starSeed,
                Save.Server.highestNormalStageCleared,
                Save.Server.satiety,
                Save.ActiveRun.runInProgress
            )
        );
        Assert.Contains("the server refuses it for good", Assert.Single(Driver.Log.Errors), StringComparison.Ordinal);
        Driver.Log.Errors.Clear();
    }

    /// <summary>Quests and all else that is told with the run count from both, as blessings do.</summary>
    [Fact]
    public void Each_machine_tells_of_its_part_of_a_run()
    {
        int[] blessings = [.. Driver.Content.All<Bless>().Select(static blessing => blessing.itemID).Order().Take(2)];
        Enter();
        RunSessionReportBuffer.AddBlessDiscovered(blessings[0]);
        Climb(1);
        AwaitCopy();
        GoTo(Laptop);
        Continue();
        RunSessionReportBuffer.AddBlessDiscovered(blessings[1]);
        GiveUp();
        GoTo(Home);
        Driver.Run(5);
        Assert.Equal(
            blessings,
            Driver
                .Ask(static ct => BackendClients.Bless.GetUnlocksAsync(forceRefresh: true, ct))
                .discoveredBlessItemIds.Order()
        );
    }

    /// <summary>The server takes one that it knows for the same report, told again.</summary>
    [Fact]
    public void All_reports_of_a_run_that_goes_to_and_fro_have_numbers_of_their_own()
    {
        GameDriver[] machines = [Driver, Start(Laptop)];
        var numbers = new HashSet<int>();
        for (int breaks = 0; breaks <= Continues.LimitOf(GameModeType.Classic); breaks++)
        {
            Play(machines[breaks % 2]);
            RunSessionReportBuffer.BeginRun("me", "challenge", breaks);
            RunSessionReportBuffer.AddBlessDiscovered(1001);
            Assert.True(numbers.Add(RunSessionReportBuffer.FinalizeActive("").reportSeq));
        }
        Machines.Stop(machines[0]);
    }

    /// <summary>
    /// The server knows his end when it is told again, though it was no other machine that has told it.
    /// </summary>
    [Theory]
    [InlineData(LineState.Twice, false)]
    [InlineData(LineState.Twice, true)]
    [InlineData(LineState.Lost, false)]
    [InlineData(LineState.Lost, true)]
    public void Whoever_has_one_machine_sees_his_result_on_a_bad_line_and_no_other_word(LineState line, bool isVictory)
    {
        Enter();
        Climb(3);
        Machines.Clock.Begin += TimeSpan.FromMinutes(20);
        Driver.Server.Troubled = ["gameRunRecordDeath", "gameRunConfirmClear"];
        Driver.Server.Behave(line);
        if (isVictory)
            Win();
        else
            Run.GiveUpFromSettingsToKarmaShop();
        Driver.Run(8);
        Assert.True(TransitionCanvasManager.Instance.IsResultPanelVisible());
        Driver.Run(60);
        Assert.Equal("", Told);
    }

    /// <summary>The foes of the room that he has left stand there again, with the same shells.</summary>
    [Fact]
    public void What_he_has_found_and_felled_counts_on_the_other_machine_too_and_once()
    {
        Enter();
        Assert.True(PickUp("a foe", 2));
        Fell();
        GoTo(Laptop);
        Continue();
        Assert.Equal((1, 2, false, true), (Run.RunKills, ShellsToday(), PickUp("a foe", 2), PickUp("another", 1)));
        Fell();
        GiveUp();
        GoTo(Home);
        Driver.Run(5);
        Assert.Equal(3, ShellsToday());

        void Fell()
        {
            int before = Run.RunKills;
            Run.CurrentRoom.SpawnedEnemies.First(static foe => foe.CurrentHp > 0)
                .HealthSystem.TakeDamage(Fighters.Hit(100_000));
            Driver.StepUntil(() => Run.RunKills == before + 1, 3);
        }

        bool PickUp(string foe, int shells) =>
            ShellsToday() >= 0
            && Driver.Ask(ct => ShellCollectEventService.Instance.GrantMonsterDropAsync(shells, foe, ct));
        int ShellsToday() =>
            Driver
                .Ask(static ct => ShellCollectEventService.Instance.GetStatusAsync(ct, forceRefresh: true))
                .DailyDropCount;
    }

    /// <summary>Each machine tells of those that it has seen, as soon as it is on again.</summary>
    [Fact]
    public void Lanterns_of_both_parts_of_a_run_count_and_none_twice()
    {
        Machines.Clock.Begin = LanternNight.Begin.AddHours(1);
        GoTo(Home);
        Enter();
        Assert.Equal(2, PickUp("a", "b"));
        GoTo(Laptop);
        Continue();
        Assert.Equal(1, PickUp("b", "c"));
        GiveUp();
        // Otherwise the laptop might tell of its lantern only when it is on again.
        Driver.Run(5);
        GoTo(Home);
        Driver.Run(5);
        Assert.Equal(3, ItemManager.Instance.GetItemCount((ItemIDType)Lantern().itemID));

        static Item Lantern() => Game.Of<Content>().Get<Item>(LanternNight.Currency);

        int PickUp(params string[] keys)
        {
            GenericEventRuntime.BeginCurrentRun();
            Driver.StepUntil(
                static () =>
                    GenericEventRuntime.HasActiveMonsterDrop(
                        DataManager.Instance.LootDB.GetLootTable(LootTableID.Monster_Common)
                    ),
                10
            );
            return keys.Count(static key => GenericEventRuntime.TryRecordPickup(Lantern(), 1, 0, key));
        }
    }

    /// <summary>The run is still open at home, where the player goes on for a while.</summary>
    [Fact]
    public void A_run_that_was_given_up_on_one_machine_is_over_on_all()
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
        Machines.Stop(onLaptop);
    }

    /// <summary>Afterwards he is in the camp.</summary>
    void FallAndBuyAttack()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        FallIntoShop(karma: 1);
        KarmaManager.Instance.TryBuyStatUpgradeAsync(KarmaShopStatType.Attack);
        Driver.Run(10);
        Run.ProceedCampToLobby();
        Driver.Run(10);
    }

    void FallIntoShop(int karma)
    {
        Save.Runtime.karmaLevelPoints = karma;
        Run.GiveUpFromSettingsToKarmaShop();
        Button goOn = TransitionCanvasManager.Instance.resultPanel.defeatConfirmButton;
        Driver.StepUntil(() => goOn.IsInReach, 20);
        Driver.Click(goOn);
        Driver.WaitForPlay();
    }

    void WinLater()
    {
        Machines.Clock.Begin += TimeSpan.FromMinutes(20);
        Win();
        Driver.StepUntil(static () => !Save.ActiveRun.runInProgress, 30);
        Driver.Run(8);
    }

    void Sweep()
    {
        Driver.Ask(static ct =>
            FirebaseHttpClient.Instance.PostAsync<InventoryGrantRequest, InventoryResponse>(
                "gameInventoryGrantItems",
                new()
                {
                    grants = [new() { itemId = "acceleration_ticket", count = 1 }],
                    reason = "found",
                    idempotencyKey = "ticket",
                },
                ct
            )
        );
        Driver.Ask(static ct =>
            CampaignProgressService.SweepAsync(new() { chapterId = StageManager.FirstChapterId }, 1, 1, 10, ct)
        );
    }

    /// <summary>Goes on with the run on the laptop, while it is still open at home.</summary>
    GameDriver LeaveOn()
    {
        Driver.Ask(static _ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        Enter();
        Climb(1);
        AwaitCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Continue();
        return atHome;
    }
}
