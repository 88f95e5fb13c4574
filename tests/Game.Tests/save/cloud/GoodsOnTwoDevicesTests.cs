using Engine;
using Xunit;

/// <summary>
/// What he has bought for the next run is there on whichever device he plays, and counts in one run, though lines,
/// disks and games fail him. <see cref="ReadyThingsTests"/> has a table of all places in which he may be.
/// </summary>
public sealed class GoodsOnTwoDevicesTests : GoodsOnDevices
{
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

    /// <summary>
    /// The server refuses the copy with it, since he was on the laptop meanwhile. The line fails just when the game at
    /// home asks what he has done there, and nobody touches that game any more.
    /// </summary>
    [Fact]
    public void What_he_has_bought_is_sent_though_the_server_had_no_answer_after_it_refused_the_first_copy()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        SendCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Devices.Close(Driver);
        Play(atHome);
        Driver.Server.Troubled = ["saveGetSnapshot"];
        Driver.Server.Behave(LineState.Unheard);
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        Save.SaveGame();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 100);
        GoTo(Home);
        GoTo(Laptop);
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
    }

    /// <summary>A copy was sent just before he bought it, so the next one has to wait for a while.</summary>
    [Fact]
    public void What_he_has_bought_is_on_the_laptop_though_he_closes_the_game_in_the_practice_room()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        Driver.WaitForPlay();
        AwaitCopy();
        Save.Copies.Want();
        Driver.Run(5);
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        Run.RequestEnterCharacterPractice(PlayerType.Mage, CharacterPracticeReturnTarget.CharacterInfo, null, -1);
        Driver.StepUntil(static () => Run.IsCharacterPracticeActive && !Run.onTransition, 5);
        GoTo(Laptop);
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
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

    /// <summary>The laptop stays off for weeks, while he plays on two others.</summary>
    /// <param name="before">How often he had started the game on each of those until then.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(150)]
    public void What_was_used_up_elsewhere_does_not_come_back_after_many_starts_there(int before)
    {
        const int Starts = 100;
        BeginWithoutLine();
        Driver.Server.IsCut = false;
        StartOften(before);
        ForgetfulFiles tablet = Devices.Add();
        GoTo(tablet);
        StartOften(before);
        GoTo(Laptop);
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        GoTo(tablet);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermAttack);
        Enter();
        EndRun();
        GoTo(Home);
        StartOften(Starts);
        GoTo(Home);
        GoTo(Laptop);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermAttack);

        static void StartOften(int times)
        {
            for (int i = 0; i < times; i++)
                new SaveCopies(Save).Begin(Save.CurrentGameData, isBegun: true);
        }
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

    /// <summary>He has bought it at home without a line, and the laptop's camp comes into its place.</summary>
    [Fact]
    public void Holy_water_has_lifted_a_curse_though_he_was_in_the_camp_elsewhere()
    {
        BeginWithoutLine();
        int usual = Save.Runtime.cursedSlots3x3.Count(static isCursed => isCursed);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Driver.WaitForPlay();
        Lay(4, ItemIDType.LongSword);
        Devices.Close(Driver);
        Play(atHome);
        Enter();
        FallIntoShop(karma: 1);
        KarmaManager.Instance.TryBuyConsumableAsync(KarmaShopConsumableType.CurseCount, 1, priceOverride: 1);
        Run.ProceedCampToLobby();
        Driver.Run(10);
        Assert.Equal(usual - 1, Save.Runtime.cursedSlots3x3.Count(static isCursed => isCursed));
        Driver.Server.IsCut = false;
        GoTo(Home);
        Assert.Equal(usual - 1, Save.Runtime.cursedSlots3x3.Count(static isCursed => isCursed));
    }

    /// <summary>
    /// He has looked into the camp on the laptop. Then he buys more at home, and the laptop's camp comes into the place
    /// of that one.
    /// </summary>
    [Fact]
    public void Holy_water_that_has_lifted_a_curse_on_both_devices_lifts_no_second_one()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        Enter();
        FallIntoShop(karma: 2);
        KarmaManager.Instance.TryBuyConsumableAsync(KarmaShopConsumableType.CurseCount, 1, priceOverride: 1);
        Run.ProceedCampToLobby();
        Driver.Run(10);
        SendCopy();
        int left = Save.Runtime.cursedSlots3x3.Count(static isCursed => isCursed);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(left, Save.Runtime.cursedSlots3x3.Count(static isCursed => isCursed));
        Devices.Close(Driver);
        Play(atHome);
        Save.ActiveRun.inventory.karmaShopPermAttack = 1;
        GoTo(Home);
        Assert.Equal(
            (1, left),
            (
                Save.ActiveRun.inventory.karmaShopPermAttack,
                Save.Runtime.cursedSlots3x3.Count(static isCursed => isCursed)
            )
        );
    }

    /// <summary>
    /// He has laid it at home without a line, where the laptop's camp has a curse. That camp comes into the place of
    /// the one at home.
    /// </summary>
    [Fact]
    public void A_stone_of_resonance_does_not_lie_on_a_curse_of_the_other_camp()
    {
        BeginWithoutLine();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Driver.WaitForPlay();
        bool[] onLaptop = Save.Runtime.cursedSlots3x3;
        Lay(Enumerable.Range(0, onLaptop.Length).First(slot => !onLaptop[slot]), ItemIDType.LongSword);
        Devices.Close(Driver);
        Play(atHome);
        Enter();
        EndRun();
        Run.ProceedCampToLobby();
        Driver.Run(10);
        bool[] here = Save.Runtime.cursedSlots3x3;
        int[] free = [.. Enumerable.Range(0, here.Length).Where(slot => !here[slot])];
        Lay(free.First(slot => onLaptop[slot]), ItemIDType.ResonanceStoneChance);
        Driver.Server.IsCut = false;
        GoTo(Home);
        Driver.WaitForPlay();
        BingoManager.Instance.Curses.ResolveCursedSlotsWithBlessings();
        Assert.Equal(1, Stones);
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

    /// <summary>He has laid it at home. The laptop stood open without a line, and has never had it.</summary>
    [Fact]
    public void A_stone_of_resonance_stays_though_he_has_had_a_run_elsewhere_without_it()
    {
        BeginWithoutLine();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        Driver.Server.IsCut = true;
        Play(atHome);
        Driver.Server.IsCut = false;
        Lay(0, ItemIDType.ResonanceStoneChance);
        SendCopy();
        Devices.Stop(Driver);
        Play(onLaptop);
        Enter();
        EndRun();
        Driver.Server.IsCut = false;
        GoTo(Laptop);
        Assert.Equal(1, Stones);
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

    /// <summary>
    /// He has left a popup open at home, so the laptop's save has to wait there. The server refuses the first copy
    /// since the game has started at home, and gets both saves in one.
    /// </summary>
    /// <param name="isClosed">Whether he closes the game at home, and not only the popup.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_was_used_up_elsewhere_does_not_come_back_though_a_popup_stood_open_at_home(bool isClosed)
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        SendCopy();
        GoTo(Home);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GoTo(Laptop);
        Enter();
        EndRun();
        Devices.Close(Driver);
        Play(atHome);
        PopupCanvasManager.Instance.OpenCollection();
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        Save.SaveGame();
        Driver.StepUntil(static () => GameCloudSaveAdapter.Instance.IsKeptWaiting, 60);
        AwaitCopy();
        Driver = Start(Laptop);
        GoTo(Laptop);
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
        Enter();
        EndRun();
        Devices.Close(Driver);
        Play(atHome);
        Assert.Equal((null, 2), (Driver.Game.Application.RestartScene, Save.ActiveRun.inventory.karmaShopPermHp));
        if (!isClosed)
        {
            Popups.Get<CollectionUI>().Close();
            Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 60);
        }
        GoTo(Home);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);
    }
}
