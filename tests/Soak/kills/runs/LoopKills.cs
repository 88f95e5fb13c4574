using Engine;
using OutGame.Auth;

/// <summary>
/// The power fails at random moments between the camp and the end of a run. After each restart the account must have
/// what it had before, or that and the reward of this run, and the server must count the same. The chosen hero must
/// still be chosen.
/// </summary>
sealed class LoopKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const int Floors = 10;

    /// <summary>What the first stage pays.</summary>
    static readonly int _reward = StarSeedReward.Amount(order: 1, Floors, multiplier: 1, scale: 1);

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
    public static int Run(int kills = 20, int seed = 5) => new LoopKills(kills, seed).Try();

    protected override string Scene => "1.Game";
    protected override object Figures => new { runs = _runs, rewards = _rewards };
    protected override bool IsCompared => true;

    protected override void BetweenLives() => Wall.Begin += TimeSpan.FromHours(5);

    protected override void Begin(GameDriver driver)
    {
        BackgroundSignIn.SignInAsync().Watch("signing in");
        Until(driver, static () => Whereabouts.IsInCamp && AuthRuntimeContext.Uid.Length > 0);
    }

    protected override void Play(GameDriver driver)
    {
        GameManager game = driver.Find<GameManager>();
        game.TryChangePlayer(HeroOf(Life + 1), -1);
        driver.FinishSaving();
        StageManager.Instance.SetSelectedGameMode(GameModeType.Normal, saveImmediately: false);
        StageManager.Instance.TrySetSelectedNormalRunStartStage(0, saveImmediately: false);
        Device.CutAt(Chance.Next(1, 200));
        game.OnStageClear();
        Until(driver, () => game is { onTransition: false, CurrentState: GameManager.GameState.InRun });
        _runs++;
        Wall.Begin += TimeSpan.FromMinutes(2);
        driver.Find<SaveLoadDataManager>().Progress.currentFloorInStage = Floors - 1;
        game.OnStageClear();
        // Now and then the power fails while he reads the result.
        driver.Run(Chance.Next(1, 10));
        if (!Device.HasPower)
            return;
        driver.FinishSaving();
        _isOwed = true;
    }

    /// <summary>Checks that the account has what it had before, or that and one reward.</summary>
    protected override void Compare(GameDriver driver)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        // The game first asks about a run that was interrupted. Until then the disk keeps its hero.
        Until(driver, () => save.Continues.InFile is null);
        int kept = save.Server.starSeed;
        Until(driver, () =>
        {
            Wall.Begin += TimeSpan.FromSeconds(5);
            return ServerView.KnowsAll;
        });
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
        driver.Ask(_ => purse.RefreshSatietyFromCloudAsync(showLoading: false));
        int told = save.Server.starSeed;
        // At the first start there is nothing to compare.
        if (Life > 0)
            Wrong.Expect(
                kept == told && (told == _known + _reward || told == _known && !_isOwed),
                $"life {Life}: there were {_known} star seeds, the save has {kept} and the server {told}, "
                    + $"owed={_isOwed}"
            );
        PlayerType hero = save.GetSavedPlayerType();
        Wrong.Expect(
            hero == HeroOf(Life)
                && !Device.Files.Names().Any(static name => name.Contains("deadletter", StringComparison.Ordinal)),
            $"life {Life}: {hero} plays, and the disk has {string.Join(", ", Device.Files.Names())}"
        );
        if (told > _known)
            _rewards++;
        _known = told;
        _isOwed = false;
    }

    /// <summary>Waits, and gives up an interrupted run when the game asks about it.</summary>
    void Until(GameDriver driver, Func<bool> happened) =>
        Device.Until(() =>
        {
            if (happened())
                return true;
            if (Popups.Get<ContinuePopup>() is { IsOpen: true, canvasGroup.isLocked: false })
                driver.GiveUpOldRun();
            return false;
        });

    /// <summary>The hero with whom he begins that life.</summary>
    static PlayerType HeroOf(int life) => life % 2 == 0 ? PlayerType.Warrior : PlayerType.Mage;
}
