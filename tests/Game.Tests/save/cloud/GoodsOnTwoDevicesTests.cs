using Engine;
using Xunit;

/// <summary>
/// What he has bought for the next run is there on whichever device he plays, and counts in one run.
/// </summary>
public sealed class GoodsOnTwoDevicesTests : TwoDevices
{
    /// <summary>Whether the board is open on which he lays a blessing.</summary>
    static bool IsLaying => PopupCanvasManager.Instance.blessBingoPopupController.view.IsOpen;

    static int Stones => Save.Player1.ownedBlessings.Count(CampBoard.IsStoneOfResonance);

    [Fact]
    public void What_he_has_bought_elsewhere_stays_though_he_has_played_here_without_a_line()
    {
        SendCopy();
        Driver.Server.IsCut = true;
        Enter();
        GiveUp();
        GoTo(Laptop);
        Save.Local.runCount++;
        Save.Local.normalRunCount++;
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        foreach (ForgetfulFiles device in (ForgetfulFiles[])[Home, Laptop])
        {
            GoTo(device);
            Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
        }
    }

    /// <summary>
    /// The camp at home hasn't heard yet that they were used up on the laptop. Another mode uses up nothing.
    /// </summary>
    [Fact]
    public void What_was_used_up_elsewhere_does_not_come_back_after_another_mode()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        GoTo(Laptop);
        GameDriver onLaptop = Driver,
            atHome = Start(Home);
        Play(onLaptop);
        FallInChallenge();
        Enter();
        EndRun();
        SendCopy();
        Play(atHome);
        Driver.Server.IsCut = true;
        FallInChallenge();
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
        Devices.Stop(Driver);
        Driver = Start(Home);
        GoTo(Home);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);
        Devices.Stop(onLaptop);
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
        EndRun();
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
        Devices.Stop(onLaptop);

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
        EndRun();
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
        Devices.Stop(onLaptop);
    }

    /// <param name="isLate">Whether the server has heard by then that the run is over.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nothing_is_lost_in_Hazels_shop_when_the_other_device_is_closed(bool isLate)
    {
        BuyWhileLaptopIsClosed(isLate);
        ComeBack();
        Driver.Run(10);
        Assert.Equal((null, 1), (Driver.Game.Application.RestartScene, Save.Runtime.karmaLevelPoints));
        Run.ProceedCampToLobby();
        Driver.Run(10);
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>The server refuses the first copy with it, and nothing else happens in the camp at home.</summary>
    [Fact]
    public void What_he_has_bought_is_on_the_laptop_though_that_was_closed_meanwhile()
    {
        BuyWhileLaptopIsClosed(isLate: false);
        Run.ProceedCampToLobby();
        AwaitCopy();
        AwaitCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Devices.Stop(atHome);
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
        Devices.Stop(onLaptop);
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
        Devices.Stop(onLaptop);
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
        Devices.Close(Driver);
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
        Devices.Stop(Driver);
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

    /// <summary>The game at home stays open, and nothing else happens there for which a copy would be sent.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_he_has_bought_is_on_the_laptop_though_the_line_or_the_disk_failed_for_a_moment(bool isLine)
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Enter();
        FallIntoShop(karma: 1);
        AwaitCopy();
        AwaitCopy();
        Fail(true);
        KarmaManager.Instance.TryBuyStatUpgradeAsync(KarmaShopStatType.Attack);
        Driver.Run(1);
        Fail(false);
        Driver.Log.Errors.Clear();
        AwaitCopy();
        Driver.Run(5);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Devices.Stop(atHome);

        void Fail(bool fails)
        {
            if (isLine)
                Driver.Server.IsCut = fails;
            else
                Home.CallsLeft = fails ? 0 : int.MaxValue;
        }
    }

    /// <summary>The game at home ends without a line. He starts it again with one, and leaves it open.</summary>
    /// <param name="isClosed">
    /// Whether he closes it. Then it tries to send a last copy, which gets lost. Otherwise the power goes.
    /// </param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_he_has_bought_without_a_line_is_on_the_laptop_after_the_next_start_at_home(bool isClosed)
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        SendCopy();
        Driver.Server.IsCut = true;
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        Save.SaveGame();
        Driver.Run(1);
        if (isClosed)
            Devices.Close(Driver);
        else
            Devices.Stop(Driver);
        Driver = Start(Home);
        AwaitCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
        Devices.Stop(atHome);
    }

    /// <summary>Each copy that isn't needed would begin the game anew on a device that stands open.</summary>
    [Fact]
    public void A_start_sends_no_copy_if_the_server_has_all_that_he_has_bought()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        SendCopy();
        // Each start gives its first copy a new one.
        string name = Save.Local.serverCopy.device;
        GoTo(Home);
        AwaitCopy();
        Assert.Equal(name, Save.Local.serverCopy.device);
    }

    /// <summary>
    /// The server refuses the copy with it, since he was on the laptop meanwhile. So the game at home begins anew with
    /// both saves, and then stays open.
    /// </summary>
    [Fact]
    public void What_he_has_bought_is_on_the_laptop_though_the_game_at_home_has_begun_anew_with_it()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        SendCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Devices.Close(Driver);
        Play(atHome);
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        Save.SaveGame();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 60);
        Devices.Close(Driver);
        Driver = Start(Home);
        AwaitCopy();
        atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
        Devices.Stop(atHome);
    }

    /// <summary>The server ends the run that waits at home while he is asked about it.</summary>
    [Fact]
    public void What_he_has_bought_elsewhere_is_at_home_though_the_run_there_may_not_go_on()
    {
        BuyWhileRunWaitsAtHome();
        Driver.Server.Instead = new Dictionary<string, string>
        {
            ["runValidateContinue"] = """{"ok":true,"data":{"ok":true,"runInProgress":false}}""",
        };
        Driver.Click(Question.confirmButton);
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 40);
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>
    /// The server gets the save from home before it is asked for the laptop's, since that question gets lost.
    /// </summary>
    [Fact]
    public void What_he_has_bought_elsewhere_is_at_home_though_he_has_given_up_the_run_there()
    {
        BuyWhileRunWaitsAtHome();
        // News of the quests would replace the first save in the same step.
        DailyQuestManager.Instance.ForgetAccount();
        Driver.Server.Troubled = ["questGetDailyStatus", "saveGetSnapshot"];
        Driver.Server.Behave(LineState.Unheard, lost: 2);
        Driver.GiveUpOldRun();
        AwaitCopy();
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>He goes on with the run, which has begun without a line, and ends it at home.</summary>
    [Fact]
    public void What_he_has_bought_elsewhere_lies_ready_after_the_run_at_home()
    {
        BuyWhileRunWaitsAtHome();
        Continue();
        EndRun();
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        // He uses it up at home, and the laptop still has it.
        GoTo(Home);
        Enter();
        EndRun();
        GoTo(Laptop);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>The run has begun without a line, and comes to the laptop after his purchase there.</summary>
    /// <param name="goesOn">Whether he goes on with it there, or gives it up.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_he_has_bought_lies_ready_when_a_run_from_home_is_over(bool goesOn)
    {
        BeginWithoutLine();
        Enter();
        BuyWhileHomeIsOpen();
        if (goesOn)
        {
            Continue();
            Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermAttack);
            EndRun();
        }
        else
        {
            AwaitQuestion();
            Driver.GiveUpOldRun();
        }
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Assert.Equal([(int)ItemIDType.LongSword], Save.Progress.paidCampPriorityBlessItemIds);
    }

    /// <summary>He goes on with that run at home, after he has been asked about it on the laptop.</summary>
    [Fact]
    public void What_he_has_bought_lies_ready_though_the_run_has_only_passed_by()
    {
        BeginWithoutLine();
        Enter();
        Climb(1);
        BuyWhileHomeIsOpen();
        AwaitQuestion();
        // The power goes in the moment after the exchange.
        Devices.Stop(Driver);
        Driver = Start(Home);
        Continue();
        EndRun();
        GoTo(Laptop);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Assert.Equal([(int)ItemIDType.LongSword], Save.Progress.paidCampPriorityBlessItemIds);
    }

    /// <summary>
    /// The run goes on on the laptop. At home it can't, so the goods lie ready there, and he uses them up.
    /// </summary>
    /// <param name="hears">Whether the laptop hears of that during its run.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_has_waited_during_a_run_counts_once(bool hears)
    {
        BeginWithoutLine();
        GameDriver onLaptop = GoOnBesideGoods();
        Driver = Start(Home);
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Enter();
        EndRun();
        Devices.Close(Driver);
        Play(onLaptop);
        if (hears)
        {
            Climb(2);
            AwaitCopy();
        }
        EndRun();
        GoTo(Laptop);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>
    /// He uses them up at home without a line. Then the laptop's copy comes, in which they still wait for the end of
    /// its run.
    /// </summary>
    [Fact]
    public void What_has_waited_elsewhere_does_not_come_back_once_it_is_used_up_here()
    {
        BeginWithoutLine();
        GameDriver onLaptop = GoOnBesideGoods();
        Driver = Start(Home);
        GoTo(Home);
        GameDriver atHome = Driver;
        SendCopy();
        Play(onLaptop);
        Climb(2);
        // The server refuses the first copy.
        AwaitCopy();
        AwaitCopy();
        Play(atHome);
        Driver.Server.IsCut = true;
        Enter();
        EndRun();
        Driver.Server.IsCut = false;
        GoTo(Home);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermAttack);
        Devices.Stop(onLaptop);
    }

    /// <summary>
    /// He has laid the stone on a third device, which had no line. The laptop's run comes into the place of that board.
    /// </summary>
    [Fact]
    public void A_stone_of_resonance_comes_back_beside_what_he_has_bought_elsewhere()
    {
        BeginWithoutLine();
        GameDriver atHome = Driver;
        ForgetfulFiles tablet = Devices.Add();
        Driver = Start(tablet);
        GoTo(tablet);
        GameDriver onTablet = Driver;
        Driver.Server.IsCut = true;
        Enter();
        EndRun();
        Lay(0, ItemIDType.ResonanceStoneChance);
        Play(atHome);
        GameDriver onLaptop = GoOnBesideGoods();
        Play(onTablet);
        Driver.Server.IsCut = false;
        GoTo(tablet);
        Assert.Equal((1, true), (Save.ActiveRun.inventory.karmaShopPermAttack, IsLaying));
        Devices.Stop(onLaptop);
    }

    /// <summary>He has looked into the camp at home meanwhile.</summary>
    [Fact]
    public void What_has_waited_is_at_home_though_he_has_closed_the_laptop_on_the_result_of_its_run()
    {
        BeginWithoutLine();
        GameDriver onLaptop = GoOnBesideGoods();
        Driver = Start(Home);
        GoTo(Home);
        SendCopy();
        Devices.Close(Driver);
        Play(onLaptop);
        GiveUp();
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>The run was at home, and the camp stands open on the laptop.</summary>
    [Fact]
    public void What_he_has_bought_stays_though_he_has_closed_the_other_game_on_the_result_of_a_run()
    {
        BeginWithoutLine();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        GameDriver onLaptop = Driver;
        Play(atHome);
        Enter();
        GiveUp();
        Driver.Server.IsCut = false;
        Devices.Close(Driver);
        Play(onLaptop);
        GoTo(Laptop);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>The laptop has heard of that during its run.</summary>
    [Fact]
    public void What_he_has_bought_after_a_run_stays_though_he_has_had_another_one_at_home()
    {
        BeginWithoutLine();
        GameDriver onLaptop = GoOnBesideGoods();
        Driver = Start(Home);
        GoTo(Home);
        Enter();
        EndRun();
        Devices.Close(Driver);
        Play(onLaptop);
        Climb(2);
        AwaitCopy();
        EndRun();
        Save.ActiveRun.inventory.karmaShopPermHp = 1;
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermHp);
    }

    [Fact]
    public void What_he_has_bought_lies_ready_though_another_mode_goes_on_at_home()
    {
        BeginWithoutLine();
        Driver.WaitForPlay();
        Assert.True(Run.TryStartSpecialModeFromLobby(GameModeType.Classic, 1, 1, "", 0));
        Driver.StepUntil(static () => Whereabouts.IsInRun, 15);
        BuyWhileHomeIsOpen();
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>The laptop has had the same goods from home, and he has taken the temple's blessing there.</summary>
    [Fact]
    public void What_a_run_from_home_has_used_up_does_not_lie_ready_when_it_is_over()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        Driver.WaitForPlay();
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        Lay(0, ItemIDType.ResonanceStoneChance);
        SendCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Lay(4, ItemIDType.LongSword);
        GameDriver onLaptop = Driver;
        Play(atHome);
        Enter();
        Climb(1);
        Devices.Close(Driver);
        Play(onLaptop);
        GoTo(Laptop);
        AwaitQuestion();
        Driver.GiveUpOldRun();
        Assert.Equal(
            (0, 0),
            (Save.ActiveRun.inventory.karmaShopPermAttack, Save.ActiveRun.inventory.karmaShopPendingResonanceStones)
        );
    }

    /// <summary>The run at home has kept the laptop's save away, but a third device has it.</summary>
    [Fact]
    public void What_was_used_up_on_a_third_device_does_not_come_back()
    {
        BuyWhileRunWaitsAtHome();
        GameDriver atHome = Driver;
        ForgetfulFiles tablet = Devices.Add();
        Driver = Start(tablet);
        GoTo(tablet);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Devices.Close(Driver);
        Play(atHome);
        Continue();
        EndRun();
        GoTo(tablet);
        Enter();
        EndRun();
        GoTo(Laptop);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>
    /// He has played on at home when the laptop is closed. So the server refuses its last copy, and gets both saves in
    /// one.
    /// </summary>
    [Fact]
    public void What_a_closing_game_has_sent_does_not_come_back_there_once_it_is_used_up()
    {
        BeginWithoutLine();
        Driver.Server.IsCut = false;
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        GameDriver onLaptop = Driver;
        Play(atHome);
        Enter();
        EndRun();
        AwaitCopy();
        Play(onLaptop);
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        Devices.Close(Driver);
        Play(atHome);
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Enter();
        EndRun();
        GoTo(Laptop);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>
    /// The camp at home stands open all the time. Holy water lifts its curse in the moment in which he buys it, when a
    /// copy is already on its way.
    /// </summary>
    [Fact]
    public void What_a_run_on_the_laptop_has_used_up_does_not_come_back_at_home_after_holy_water()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Enter();
        FallIntoShop(karma: 3);
        KarmaManager.Instance.TryBuyStatUpgradeAsync(KarmaShopStatType.Attack);
        AwaitCopy();
        // Now the pause after that copy is over, too.
        AwaitCopy();
        KarmaManager.Instance.TryBuyConsumableAsync(KarmaShopConsumableType.CurseCount, 1, priceOverride: 1);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPendingCurseRemovals);
        Run.ProceedCampToLobby();
        Driver.Run(10);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        GameDriver onLaptop = Driver;
        Enter();
        EndRun();
        SendCopy();
        Play(atHome);
        ComeBack();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        GoTo(Home);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermAttack);
        Devices.Stop(onLaptop);
    }

    /// <summary>
    /// The camp at home stands open all the time. He takes the temple's blessing there, of which no copy is sent.
    /// </summary>
    [Fact]
    public void A_stone_of_resonance_that_a_run_elsewhere_has_used_up_is_not_on_the_board_at_home_again()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        Driver.WaitForPlay();
        Lay(0, ItemIDType.ResonanceStoneChance);
        SendCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(1, Stones);
        GameDriver onLaptop = Driver;
        Play(atHome);
        Lay(4, ItemIDType.LongSword);
        Play(onLaptop);
        Enter();
        EndRun();
        SendCopy();
        Assert.Equal(0, Stones);
        Play(atHome);
        ComeBack();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        GoTo(Home);
        Assert.Equal(0, Stones);
        Devices.Stop(onLaptop);
    }

    /// <summary>
    /// The server has the copy with what he bought, but the line breaks before home hears of it. He uses it up on the
    /// laptop while home stands open.
    /// </summary>
    [Fact]
    public void What_was_used_up_elsewhere_does_not_come_back_though_home_never_heard_that_its_copy_came()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        SendCopy();
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        LoseAnswerToCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
        GameDriver onLaptop = Driver;
        Enter();
        EndRun();
        SendCopy();
        Play(atHome);
        Driver.Server.IsCut = false;
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 100);
        GoTo(Home);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);
        Devices.Stop(onLaptop);
    }

    /// <summary>He ends the run on the laptop, and then closes the game at home, where it is still open.</summary>
    [Fact]
    public void What_he_has_bought_elsewhere_stays_though_the_old_run_never_heard_that_its_copy_came()
    {
        Driver.WaitForPlay();
        Enter();
        Climb(1);
        AwaitCopy();
        Climb(2);
        LoseAnswerToCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Assert.Equal(2, Continue().Floor);
        EndRun();
        Save.ActiveRun.inventory.karmaShopPermHp = 3;
        Devices.Close(Driver);
        Play(atHome);
        Driver.Server.IsCut = false;
        GoTo(Laptop);
        Assert.Equal(3, Save.ActiveRun.inventory.karmaShopPermHp);
    }

    /// <summary>
    /// He has begun the run without a line, and then bought something on the laptop. The run keeps the laptop's save
    /// away until he has answered whether it goes on.
    /// </summary>
    void BuyWhileRunWaitsAtHome()
    {
        BeginWithoutLine();
        Enter();
        Climb(1);
        GoTo(Laptop);
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        GoTo(Home);
        AwaitQuestion();
        Assert.True(GameCloudSaveAdapter.Instance.BuildLastPullResult().skippedByLocalActiveRun);
    }

    /// <summary>Both devices know the game, and the line at home is dead.</summary>
    void BeginWithoutLine()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        GoTo(Laptop);
        GoTo(Home);
        Driver.Server.IsCut = true;
    }

    /// <summary>Afterwards the line at home is back, and he comes to the laptop once more.</summary>
    void BuyWhileHomeIsOpen()
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        Save.Progress.paidCampPriorityBlessItemIds = [(int)ItemIDType.LongSword];
        Devices.Close(Driver);
        Play(atHome);
        Driver.Server.IsCut = false;
        // The server refuses the first copy.
        AwaitCopy();
        AwaitCopy();
        GoTo(Laptop);
    }

    /// <summary>
    /// The run from home goes on on the laptop, and what he has bought there waits for its end. At home that run can't
    /// go on.
    /// </summary>
    GameDriver GoOnBesideGoods()
    {
        Enter();
        BuyWhileHomeIsOpen();
        Continue();
        Climb(1);
        AwaitCopy();
        return Driver;
    }

    /// <summary>Sends a copy, and cuts the line before the server can say that it has come.</summary>
    void LoseAnswerToCopy()
    {
        Driver.Server.Troubled = ["savePutCopy"];
        Driver.Server.Behave(LineState.Lost);
        Save.Copies.Want();
        Driver.StepUntil(() => Driver.Server.LostAnswers == 0, 40);
        Driver.Server.IsCut = true;
        // He is still there when the game gives up waiting.
        Driver.Run(30);
    }

    /// <summary>
    /// The laptop stands open in the camp during a run at home. When it is closed, it passes on what the server has of
    /// that run. The player is with Hazel at home by then, and buys something.
    /// </summary>
    /// <param name="isLate">Whether the server has heard by then that the run is over.</param>
    void BuyWhileLaptopIsClosed(bool isLate)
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
        Devices.Close(onLaptop);
        Play(atHome);
        KarmaManager.Instance.TryBuyStatUpgradeAsync(KarmaShopStatType.Attack);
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

    void Lay(int slot, ItemIDType blessing)
    {
        var record = (Bless)DataManager.Instance.ItemDB.GetItemByID((int)blessing);
        Driver.Lay(slot, new BlessInstance(record, 1));
        Save.SaveRuntimeCheckpointAtGateway(immediate: true);
    }

    /// <summary>Afterwards he is in Hazel's shop, with no karma for her.</summary>
    void EndRun()
    {
        GiveUp();
        Run.Waking.Come(hasFallen: true);
        Driver.Run(8);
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

    void FallInChallenge()
    {
        Driver.WaitForPlay();
        Assert.True(Run.TryStartSpecialModeFromLobby(GameModeType.Classic, 1, 1, "", 0));
        Driver.StepUntil(static () => Whereabouts.IsInRun, 15);
        Run.ActivePlayer.ForceKill();
        Button goOn = TransitionCanvasManager.Instance.resultPanel.defeatConfirmButton;
        Driver.StepUntil(() => goOn.IsInReach, 20);
        Driver.Click(goOn);
        Driver.StepUntil(static () => Whereabouts.IsHome, 20);
    }
}
