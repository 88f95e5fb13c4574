/*
 * Drives a whole game through the camp, the shop, the lobby and the start of a run, so that tests
 * built on it can speak in these steps. Each step triggers something in the game and then lets it
 * run until a condition holds or a time limit ends the wait. The steps build on each other: WakeUp
 * leads to the camp, GoToLobby leaves it, and BeginRun goes on from the lobby. The files in Disk
 * outlive a driver, which is how a restart finds the earlier save.
 */
using Engine;

/// <summary>From the bed beside Hazel into the next run and home again, with what was bought.</summary>
public abstract class HazelsCamp : IDisposable
{
    /// <summary>
    /// Disk is set before this body runs, and Start needs it.
    /// </summary>
    protected HazelsCamp() => Driver = Start();

    protected ForgetfulFiles Disk { get; private set; } = new();
    protected GameDriver Driver { get; set; }

    protected static GameManager Run => GameManager.Instance;
    protected static KarmaManager Karma => KarmaManager.Instance;
    protected static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    protected static Player Hero => Run.ActivePlayer;
    protected static RunInventory Bought => Save.ActiveRun.inventory;
    protected static KarmaUIController Shop => Popups.Get<KarmaShopPopup>().Object.Get<KarmaUIController>();

    /// <summary>
    /// Without a portal in the scene this is false, too.
    /// </summary>
    protected bool IsPortalOpen => Driver.Find<KarmaShopPortal>() is { IsOpen: true };

    public void Dispose()
    {
        Driver.Dispose();
        GC.SuppressFinalize(this);
    }

    protected GameDriver Start()
    {
        GameDriver driver = GameDriver.Start("1.Game", files: Disk);
        driver.SignIn();
        driver.WaitForPlay();
        return driver;
    }

    /// <summary>Goes on with what another start would have found.</summary>
    protected void StartAgain(ForgetfulFiles disk)
    {
        // The old game ends before the files are exchanged, and Start reads Disk, so it must be
        // set by then.
        Driver.Dispose();
        Disk = disk;
        Driver = Start();
    }

    /// <summary>Leaves only these goods on the counter.</summary>
    protected static void Sell(params KarmaShopStatType[] stats) =>
        Karma.shopCatalog = new()
        {
            statUpgrades = [.. Karma.shopCatalog.statUpgrades.Where(sold => stats.Contains(sold.type))],
        };

    /// <summary>The health of a hero who has bought its first level.</summary>
    protected static float Raised(float health) =>
        health
        * (1 + Karma.shopCatalog.statUpgrades.First(static sold => sold.type == KarmaShopStatType.Hp).ValueAt(1));

    protected void WakeUp(int karma)
    {
        // Set before he wakes, so that he has just this much to spend in the camp.
        Save.Runtime.karmaLevelPoints = karma;
        Run.Waking.Come(hasFallen: false);
        Driver.WaitForPlay();
    }

    protected void OpenShop()
    {
        PopupCanvasManager.Instance.OpenKarmaShop();
        // An open popup can still be locked, and clicks need both to be over.
        Driver.StepUntil(() => Shop.popup is { IsOpen: true, canvasGroup.isLocked: false }, maxSeconds: 3);
        Driver.Run(0.1f);
    }

    protected void Walk(params Key[] steps)
    {
        foreach (Key step in steps)
        {
            Driver.Press(step);
            Driver.Run(0.4f);
        }
    }

    protected void GoOut()
    {
        GoToLobby();
        BeginRun();
    }

    protected void GoToLobby()
    {
        Run.ProceedCampToLobby();
        WaitForLobby();
    }

    /// <summary>
    /// While there is no room yet the comparison is false, so the wait goes on.
    /// </summary>
    protected void WaitForLobby() =>
        Driver.StepUntil(
            () => Run.CurrentRoom?.roomData.roomType == RoomType.Lobby && !Run.InGamePlayPauseCheck(),
            maxSeconds: 10
        );

    protected void TakeFromStatue()
    {
        BlessingAltarController statue = Driver.Find<BlessingAltarController>();
        Driver.StepUntil(() => statue.IsInteractable, maxSeconds: 5);
        statue.Interact(Hero);
        BlessBingoPopup board = Popups.Get<BlessBingoPopup>();
        Driver.StepUntil(() => board is { IsOpen: true, SourceBlessSlot.Object.IsActive: true }, maxSeconds: 5);
        Driver.Run(0.6f);
        // The blessing has to lie on the board before the button can confirm it, and the board
        // closes only after that.
        Driver.Drag(board.SourceBlessSlot, board.CurrentBoard.slots[0], restSeconds: 0.3f);
        Driver.Click(board.ConfirmButton);
        Driver.StepUntil(() => !board.IsOpen, maxSeconds: 5);
    }

    protected void BeginRun()
    {
        Run.OnStageClear();
        Driver.StepUntil(
            () => Run.CurrentState == GameManager.GameState.InRun && !Run.InGamePlayPauseCheck(),
            maxSeconds: 15
        );
    }
}
