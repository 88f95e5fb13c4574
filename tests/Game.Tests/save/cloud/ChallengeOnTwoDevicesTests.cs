using Engine;
using OutGame.Auth;
using Xunit;

/// <summary>A challenge waits on one device while he plays on the other one.</summary>
public sealed class ChallengeOnTwoDevicesTests : GoodsOnDevices
{
    public ChallengeOnTwoDevicesTests()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
    }

    /// <summary>
    /// The challenge stands open at home. On the laptop he has used up in a normal run what he had bought before, and
    /// has bought something else.
    /// </summary>
    [Fact]
    public void What_lies_ready_on_the_laptop_does_so_at_home_after_the_challenge()
    {
        Save.ActiveRun.inventory.karmaShopPermHp = 1;
        SendCopy();
        BeginChallenge();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermHp);
        Enter();
        EndRun();
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        SendCopy();
        GameDriver onLaptop = Driver;
        Play(atHome);
        SendCopy();
        Fall();
        RunInventory ready = Save.ActiveRun.inventory;
        Assert.Equal((0, 1), (ready.karmaShopPermHp, ready.karmaShopPermAttack));
        // He uses that up at home, and the laptop still has it.
        Enter();
        EndRun();
        Devices.Close(Driver);
        Play(onLaptop);
        GoTo(Laptop);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermAttack);
    }

    /// <summary>
    /// He buys it on the laptop and leaves a challenge open there. At home it comes to him in a normal run, and the
    /// next one uses it up.
    /// </summary>
    [Fact]
    public void What_has_come_from_beside_a_challenge_counts_once()
    {
        BeginWithoutLine();
        Enter();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Save.ActiveRun.inventory.karmaShopPermHp = 1;
        BeginChallenge();
        SendCopy();
        GameDriver onLaptop = Driver;
        Play(atHome);
        Driver.Server.IsCut = false;
        SendCopy();
        AwaitCopy();
        EndRun();
        GoTo(Home);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermHp);
        Enter();
        EndRun();
        Devices.Close(Driver);
        Play(onLaptop);
        Fall();
        GoTo(Laptop);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);
    }

    /// <summary>A challenge is open on both, and each hears of the other one.</summary>
    [Fact]
    public void If_he_has_bought_on_both_devices_each_keeps_what_he_has_bought_there()
    {
        BeginWithoutLine();
        Save.ActiveRun.inventory.karmaShopPermHp = 1;
        BeginChallenge();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        BeginChallenge();
        SendCopy();
        GameDriver onLaptop = Driver;
        foreach ((GameDriver game, int health) in ((GameDriver, int)[])[(atHome, 1), (onLaptop, 0)])
        {
            Play(game);
            Driver.Server.IsCut = false;
            // The server refuses the first copy.
            SendCopy();
            AwaitCopy();
            RunInventory ready = Save.ActiveRun.inventory;
            Assert.Equal((health, 1 - health), (ready.karmaShopPermHp, ready.karmaShopPermAttack));
        }
        Devices.Stop(atHome);
    }

    /// <summary>He has bought other goods at home, which stay there, but the blessing is on both devices.</summary>
    /// <param name="isOld">Whether both have had it before, or home hears of it in the challenge.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_blessing_that_was_laid_on_the_laptop_does_not_wait_at_home_again(bool isOld)
    {
        const int Paid = (int)ItemIDType.LongSword;
        if (isOld)
            Save.CampPriorities.AddPaid(Paid);
        BeginWithoutLine();
        Save.ActiveRun.inventory.karmaShopPermHp = 1;
        BeginChallenge();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        if (!isOld)
            Save.CampPriorities.AddPaid(Paid);
        BeginChallenge();
        SendCopy();
        GameDriver onLaptop = Driver;
        Play(atHome);
        Driver.Server.IsCut = false;
        // The server refuses the first copy.
        SendCopy();
        AwaitCopy();
        Assert.Equal([Paid], Save.Progress.paidCampPriorityBlessItemIds);
        Play(onLaptop);
        Fall();
        Driver.WaitForPlay();
        Lay(4, ItemIDType.LongSword);
        Save.CampPriorities.ConsumePaid(Paid);
        Devices.Close(Driver);
        Play(atHome);
        SendCopy();
        Assert.Empty(Save.Progress.paidCampPriorityBlessItemIds);
    }

    /// <summary>He closes the game in the challenge. The next start there begins anew with the laptop's save.</summary>
    [Fact]
    public void A_challenge_waits_at_home_though_he_has_played_on_the_laptop_meanwhile()
    {
        BeginChallenge();
        GoTo(Laptop);
        Enter();
        EndRun();
        Devices.Close(Driver);
        var passage = new AccountPassage();
        Driver = Start(Home, passage);
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        Devices.Close(Driver);
        Driver = Start(Home, passage);
        Assert.True(Run.TryGetChallengeContinueInfo(out _));
    }

    /// <summary>
    /// The camp at home hasn't heard yet that they were used up on the laptop. Another mode uses up nothing.
    /// </summary>
    [Fact]
    public void What_was_used_up_elsewhere_does_not_come_back_after_another_mode()
    {
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        GoTo(Laptop);
        GameDriver onLaptop = Driver,
            atHome = Start(Home);
        Play(onLaptop);
        BeginChallenge();
        Fall();
        Enter();
        EndRun();
        SendCopy();
        Play(atHome);
        Driver.Server.IsCut = true;
        BeginChallenge();
        Fall();
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
        Devices.Stop(Driver);
        Driver = Start(Home);
        GoTo(Home);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);
        Devices.Stop(onLaptop);
    }

    void BeginChallenge()
    {
        Driver.WaitForPlay();
        Assert.True(Run.TryStartSpecialModeFromLobby(GameModeType.Classic, 1, 1, "", 0));
        Driver.StepUntil(static () => Whereabouts.IsInRun, 15);
    }

    void Fall()
    {
        Run.ActivePlayer.ForceKill();
        Button goOn = TransitionCanvasManager.Instance.resultPanel.defeatConfirmButton;
        Driver.StepUntil(() => goOn.IsInReach, 20);
        Driver.Click(goOn);
        Driver.StepUntil(static () => Whereabouts.IsHome, 20);
    }
}
