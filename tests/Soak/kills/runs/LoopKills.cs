using Engine;
using OutGame.Auth;

/// <summary>
/// The power fails at random moments between the camp and the end of a run. After each restart the account must have
/// what it had before, or that and the reward of this run, and the server must count the same. The chosen hero must
/// still be chosen.
/// </summary>
sealed class LoopKills(int kills)
{
    const int Floors = 10;

    /// <summary>What the first stage pays.</summary>
    static readonly int _reward = StarSeedReward.Amount(order: 1, Floors, multiplier: 1, scale: 1);

    readonly Random _chance = new(5);
    readonly WallClock _wall = new();
    readonly Findings _wrong = new();
    Device _device;
    int _runs,
        _rewards,
        _known;

    /// <summary>
    /// Whether the end of the last run had reached the disk before the power failed, so that its reward must come.
    /// </summary>
    bool _isOwed;

    [Trial(
        "--loop-kills",
        "cuts the power between the camp and the end of a run, and checks what the account still has"
    )]
    public static int Run(int kills = 20) => new LoopKills(kills).Try();

    int Try()
    {
        using var server = new OwnServer(_wall);
        _device = new Device(_chance, _wall, server);
        for (int kill = 0; kill <= kills; kill++)
        {
            _wall.Begin += TimeSpan.FromHours(5);
            _device.Live("1.Game", kill + 1, driver => Live(driver, kill));
        }
        _device.ExpectCuts(kills, _wrong);
        return _wrong.Tell(
            new
            {
                kills,
                cuts = _device.Cuts,
                runs = _runs,
                rewards = _rewards,
            }
        );
    }

    void Live(GameDriver driver, int kill)
    {
        GameManager game = driver.Find<GameManager>();
        GuestEntry.SignInAsync().Watch("signing in");
        Until(driver, static () => Whereabouts.IsInCamp && AuthRuntimeContext.Uid.Length > 0);
        LookAtAccount(driver, kill);
        if (kill == kills)
            return;
        game.TryChangePlayer(HeroOf(kill + 1), -1);
        driver.FinishSaving();
        StageManager.Instance.SetSelectedGameMode(GameModeType.Normal, saveImmediately: false);
        StageManager.Instance.TrySetSelectedNormalRunStartStage(0, saveImmediately: false);
        _device.CutAt(_chance.Next(1, 200));
        game.OnStageClear();
        Until(driver, () => game is { onTransition: false, CurrentState: GameManager.GameState.InRun });
        _runs++;
        _wall.Begin += TimeSpan.FromMinutes(2);
        driver.Find<SaveLoadDataManager>().Progress.currentFloorInStage = Floors - 1;
        game.OnStageClear();
        // Now and then the power fails while he reads the result.
        driver.Run(_chance.Next(1, 10));
        if (!_device.HasPower)
            return;
        driver.FinishSaving();
        _isOwed = true;
    }

    /// <summary>Checks that the account has what it had before, or that and one reward.</summary>
    void LookAtAccount(GameDriver driver, int kill)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        // The game first asks about a run that was interrupted. Until then the disk keeps its hero.
        Until(driver, () => save.Continues.InFile is null);
        int kept = save.Server.starSeed;
        Until(driver, () =>
        {
            _wall.Begin += TimeSpan.FromSeconds(5);
            return ServerView.KnowsAll;
        });
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
        driver.Ask(_ => purse.RefreshSatietyFromCloudAsync(showLoading: false));
        int told = save.Server.starSeed;
        // At the first start there is nothing to compare.
        if (kill > 0)
            _wrong.Expect(
                kept == told && (told == _known + _reward || told == _known && !_isOwed),
                $"kill {kill}: there were {_known} star seeds, the save has {kept} and the server {told}, "
                    + $"owed={_isOwed}"
            );
        PlayerType hero = save.GetSavedPlayerType();
        _wrong.Expect(
            hero == HeroOf(kill)
                && !_device.Files.Names().Any(static name => name.Contains("deadletter", StringComparison.Ordinal)),
            $"kill {kill}: {hero} plays, and the disk has {string.Join(", ", _device.Files.Names())}"
        );
        if (told > _known)
            _rewards++;
        _known = told;
        _isOwed = false;
    }

    /// <summary>Waits, and gives up an interrupted run when the game asks about it.</summary>
    void Until(GameDriver driver, Func<bool> happened) =>
        _device.Until(() =>
        {
            if (happened())
                return true;
            if (Popups.Get<ContinuePopup>() is { IsOpen: true, canvasGroup.isLocked: false })
                driver.GiveUpOldRun();
            return false;
        });

    /// <summary>The hero who was chosen after so many kills.</summary>
    static PlayerType HeroOf(int kills) => kills % 2 == 0 ? PlayerType.Warrior : PlayerType.Mage;
}
