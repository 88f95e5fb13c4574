using Engine;
using Xunit;

/// <summary>
/// He has ended a run on one device and bought something for the next one. On the other device the old run still stands
/// open.
/// </summary>
public sealed class GoodsAfterRunTests : GoodsOnDevices
{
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

    /// <summary>
    /// He has kept some karma at home. So the laptop's save can't be put in place there, and the server refuses all
    /// that comes from home meanwhile.
    /// </summary>
    /// <param name="isUsed">Whether a run on the laptop uses it up. Otherwise he buys more at home.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_he_has_bought_is_on_the_laptop_though_he_still_has_karma_for_Hazel_at_home(bool isUsed)
    {
        BuyWhileLaptopIsClosed(isLate: true);
        AwaitCopy();
        AwaitCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        if (isUsed)
        {
            Enter();
            EndRun();
        }
        Devices.Close(Driver);
        Play(atHome);
        Assert.Null(Driver.Game.Application.RestartScene);
        if (!isUsed)
            KarmaManager.Instance.TryBuyStatUpgradeAsync(KarmaShopStatType.Hp);
        Run.ProceedCampToLobby();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 60);
        int left = isUsed ? 0 : 1;
        foreach (ForgetfulFiles device in (ForgetfulFiles[])[Home, Laptop])
        {
            GoTo(device);
            RunInventory inventory = Save.ActiveRun.inventory;
            Assert.Equal(
                (left, left, 0),
                (inventory.karmaShopPermAttack, inventory.karmaShopPermHp, Save.Runtime.karmaLevelPoints)
            );
        }
    }

    /// <summary>
    /// He still has karma at home, where the laptop's save waits for him. A run on the laptop uses up all that he has
    /// bought.
    /// </summary>
    [Fact]
    public void What_he_has_bought_while_another_save_waits_does_not_come_back_once_it_is_used_up()
    {
        BuyWhileLaptopIsClosed(isLate: true);
        Save.Runtime.karmaLevelPoints = 2;
        Driver.StepUntil(static () => GameCloudSaveAdapter.Instance.IsKeptWaiting, 60);
        Driver.Run(5);
        KarmaManager.Instance.TryBuyStatUpgradeAsync(KarmaShopStatType.Hp);
        Driver.Run(10);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        RunInventory there = Save.ActiveRun.inventory;
        Assert.Equal((1, 1), (there.karmaShopPermAttack, there.karmaShopPermHp));
        Enter();
        EndRun();
        Devices.Close(Driver);
        Play(atHome);
        Assert.Equal((null, 1), (Driver.Game.Application.RestartScene, Save.ActiveRun.inventory.karmaShopPermHp));
        ComeBack();
        Driver.Run(5);
        Run.ProceedCampToLobby();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 60);
        GoTo(Home);
        RunInventory left = Save.ActiveRun.inventory;
        Assert.Equal((0, 0), (left.karmaShopPermAttack, left.karmaShopPermHp));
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

    /// <summary>It waits for him where the run has ended, whatever he does on the other device meanwhile.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_closes_the_game_before_he_has_spent_his_karma_can_do_so_there_and_nowhere_else(bool isAtHazel)
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Enter();
        if (isAtHazel)
            FallIntoShop(karma: 2);
        else
        {
            Save.Runtime.karmaLevelPoints = 2;
            GiveUp();
        }
        GoTo(Laptop);
        Assert.Equal((RoomType.Lobby, 0), (Run.CurrentRoom?.Type, Save.Runtime.karmaLevelPoints));
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        GoTo(Home);
        Assert.Equal((RoomType.KarmaShop, 2), (Run.CurrentRoom?.Type, Save.Runtime.karmaLevelPoints));
        Run.ProceedCampToLobby();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 60);
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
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
}
