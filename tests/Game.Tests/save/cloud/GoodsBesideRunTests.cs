using Engine;
using OutGame.Boot;
using Xunit;

/// <summary>
/// He has bought something for the next run on one device, and a run that was begun on the other one comes there or
/// stays at home.
/// </summary>
public sealed class GoodsBesideRunTests : GoodsOnDevices
{
    const int BossBlessing = 1171;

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
        AwaitCopy();
        // It is another device's save, but not the same run.
        Assert.NotEqual(Game.Of<Texts>().Get("run.elsewhere"), Told);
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
        Begin(GameModeType.Classic);
        BuyWhileHomeIsOpen();
        AssertIsReady();
    }

    /// <summary>Only the challenge can go on after a break. Of any other mode, the file gets a copy.</summary>
    [Theory]
    [InlineData(GameModeType.Classic)]
    [InlineData(GameModeType.GoldenGhoul)]
    public void What_he_has_bought_lies_ready_though_he_has_heard_of_it_in_another_mode(GameModeType mode)
    {
        BeginWithoutLine();
        Begin(mode);
        BuyMeanwhile();
        SendCopy();
        Run.ReturnToCamp(restoreHubPreparation: true, suppressDailyGiftAutoOpen: true);
        Driver.StepUntil(static () => Whereabouts.IsHome, 20);
        AssertIsReady();
        GoTo(Laptop);
        AssertIsReady();
    }

    /// <summary>The server's word that he has won it comes late, and the laptop doesn't know of it.</summary>
    [Fact]
    public void What_a_boss_has_brought_waits_though_he_hears_of_the_laptop_in_another_mode()
    {
        BeginWithoutLine();
        Begin(GameModeType.GoldenGhoul);
        Save.CampPriorities.Add([BossBlessing]);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        Devices.Close(Driver);
        Play(atHome);
        Driver.Server.IsCut = false;
        SendCopy();
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Assert.Equal([BossBlessing], Save.CampPriorities.Waiting);
        Assert.Equal([BossBlessing], Save.CampPriorities.Untold);
    }

    /// <summary>Both devices have had it. He hears of the laptop while he plays another mode at home.</summary>
    [Theory]
    [InlineData(GameModeType.Classic, true)]
    [InlineData(GameModeType.Classic, false)]
    [InlineData(GameModeType.GoldenGhoul, true)]
    [InlineData(GameModeType.GoldenGhoul, false)]
    public void After_another_mode_a_stone_is_on_the_board_unless_it_was_used_up_elsewhere(
        GameModeType mode,
        bool isUsedUp
    )
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        Driver.WaitForPlay();
        Lay(0, ItemIDType.ResonanceStoneChance);
        SendCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        GameDriver onLaptop = Driver;
        Play(atHome);
        Begin(mode);
        Play(onLaptop);
        if (isUsedUp)
        {
            Enter();
            EndRun();
        }
        else
            Buy();
        Devices.Close(Driver);
        Play(atHome);
        SendCopy();
        Run.ReturnToCamp(restoreHubPreparation: true, suppressDailyGiftAutoOpen: true);
        Driver.StepUntil(static () => Whereabouts.IsHome, 20);
        Assert.Equal(isUsedUp ? 0 : 1, Save.Player1.ownedBlessings.Count(CampBoard.IsStoneOfResonance));
    }

    /// <summary>Both devices have had it. He lays it on the laptop while another mode waits at home.</summary>
    [Theory]
    [InlineData(GameModeType.Classic)]
    [InlineData(GameModeType.GoldenGhoul)]
    public void After_another_mode_a_blessing_that_was_laid_elsewhere_is_not_offered_first_again(GameModeType mode)
    {
        BeginWithoutLine();
        Driver.Server.IsCut = false;
        Buy();
        SendCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        AssertIsReady();
        GameDriver onLaptop = Driver;
        Play(atHome);
        Begin(mode);
        Play(onLaptop);
        Driver.WaitForPlay();
        Lay(4, ItemIDType.LongSword);
        Save.CampPriorities.ConsumePaid((int)ItemIDType.LongSword);
        Devices.Close(Driver);
        Play(atHome);
        SendCopy();
        Run.ReturnToCamp(restoreHubPreparation: true, suppressDailyGiftAutoOpen: true);
        Driver.StepUntil(static () => Whereabouts.IsHome, 20);
        Assert.Empty(Save.Progress.paidCampPriorityBlessItemIds);
    }

    /// <summary>The next start begins with the title, where the laptop's save comes before the camp is built.</summary>
    [Fact]
    public void What_he_has_bought_lies_ready_though_the_game_at_home_has_ended_amid_another_mode()
    {
        BeginWithoutLine();
        Begin(GameModeType.GoldenGhoul);
        Devices.Close(Driver);
        Driver = Start(Laptop);
        Buy();
        Devices.Close(Driver);
        Driver = Devices.Start(Home, StartScene.Boot);
        Driver.StepUntil(() => Driver.Game.Scenes.Find<TitleTermsPopupController>() is not null, 10);
        Driver.Run(1);
        Driver.Click(Driver.Find<TitleTermsPopupController>().agreeAllAndStartButton);
        Driver.StepUntil(static () => Whereabouts.IsInCamp, 20);
        AssertIsReady();
        SendCopy();
        GoTo(Laptop);
        AssertIsReady();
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

    /// <summary>
    /// He has had more runs at home than the laptop knows of. What he has bought there comes to him in the next one.
    /// Then he uses it up on the laptop, which still stands open.
    /// </summary>
    [Fact]
    public void What_has_come_beside_a_run_does_not_stay_there_once_it_is_used_up_elsewhere()
    {
        BeginWithoutLine();
        Save.Local.runCount++;
        Save.Local.normalRunCount++;
        Enter();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Buy();
        SendCopy();
        GameDriver onLaptop = Driver;
        Driver.Server.IsCut = true;
        Play(atHome);
        Driver.Server.IsCut = false;
        SendCopy();
        AwaitCopy();
        EndRun();
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Devices.Close(Driver);
        Play(onLaptop);
        Enter();
        EndRun();
        Driver.Server.IsCut = false;
        GoTo(Laptop);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermAttack);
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

    /// <summary>Afterwards the line at home is back, and he comes to the laptop once more.</summary>
    void BuyWhileHomeIsOpen()
    {
        BuyMeanwhile();
        // The server refuses the first copy.
        AwaitCopy();
        AwaitCopy();
        GoTo(Laptop);
    }

    /// <summary>Afterwards he plays on at home, where the line is back.</summary>
    void BuyMeanwhile()
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Buy();
        Devices.Close(Driver);
        Play(atHome);
        Driver.Server.IsCut = false;
    }

    void Begin(GameModeType mode)
    {
        Driver.WaitForPlay();
        Assert.True(Run.TryStartSpecialModeFromLobby(mode, 1, 1, "", 0));
        Driver.StepUntil(static () => Whereabouts.IsInRun, 15);
    }

    /// <summary>He has also felled a boss, whose blessing the altar of the camp then offers first.</summary>
    static void Buy()
    {
        Save.CampPriorities.Add([BossBlessing]);
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        Save.Progress.paidCampPriorityBlessItemIds = [(int)ItemIDType.LongSword];
    }

    static void AssertIsReady()
    {
        Assert.Contains(BossBlessing, Save.CampPriorities.Waiting);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Assert.Equal([(int)ItemIDType.LongSword], Save.Progress.paidCampPriorityBlessItemIds);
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
}
