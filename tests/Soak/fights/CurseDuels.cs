using Engine;

/// <summary>
/// A hero under a curse. Foes who never strike fall beside him, one after the other, and each time something breaks.
/// </summary>
sealed class CurseDuels(KarmaNegativeEffect curse) : Duel(ShortName(curse))
{
    const int Columns = 11,
        Rows = 9;

    /// <summary>How long the hero faces a foe before that one falls.</summary>
    const double DuelSeconds = 1;

    Ref<Enemy> _foe;
    Ref<GridFeature> _thing;
    bool _isRight;
    double _met;

    /// <summary>All that may strike by themselves: not what only takes something, or changes numbers or hits.</summary>
    public static IEnumerable<Duel> All(Content content) =>
        content
            .All<KarmaNegativeEffect>()
            .Where(static one =>
                one
                    is not (
                        KarmaNegativeStatEffect
                        or KarmaNegativeLossEffect
                        or KarmaNegativeFlagEffect
                        or KarmaNegativeHitEffect
                    )
            )
            .Select(static one => new CurseDuels(one));

    public override GameDriver Begin(int seed)
    {
        GameDriver driver = GameDriver.Start("ground", seed).LayFloor(Columns, Rows);
        // There are no curses outside the stages.
        driver.Find<SaveLoadDataManager>().Progress.currentStage = StageType.Prison;
        Player hero = driver.Put<Player>("warrior", Columns / 2, Rows / 2);
        TrapDuels.BeginFight(driver);
        KarmaManager.Instance.ApplyFixedLoadoutEffect(curse, hero);
        _foe = null;
        _thing = null;
        return driver;
    }

    public override void Step(GameDriver driver, WarningWatch watch)
    {
        if (_foe.Now is not { IsDie: false, ThisGrid: { } stands } foe)
        {
            // The next one stands near by, so that whoever only thinks of him walks into the burst of the last.
            _isRight = !_isRight;
            int x = Columns / 2 + (_isRight ? 1 : -1);
            _foe = foe = driver.Put<Enemy>("sparring-foe", x, Rows / 2);
            FoeDuels.Strengthen(foe);
            GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(foe, countTowardsClear: true);
            if (_thing.Now is null)
                _thing = TrapDuels.Lay(driver, "pot", new(x, Rows / 2 + 1)).Need<GridFeature>();
            _met = double.PositiveInfinity;
        }
        else if (!Bot.IsBeside(stands))
            _met = double.PositiveInfinity;
        else if (driver.Game.Clock.Time > (_met = Math.Min(_met, driver.Game.Clock.Time)) + DuelSeconds)
        {
            // Nobody answers when a full gauge asks for a card.
            driver.Find<SaveLoadDataManager>().Runtime.karmaGaugePoints = 0;
            foe.HealthSystem.ForceKill();
            _thing.Now?.BreakObstacle();
        }
    }

    static string ShortName(KarmaNegativeEffect curse) =>
        curse
            .Name.Replace("KarmaNegative", "", StringComparison.Ordinal)
            .Replace("Effect", "", StringComparison.Ordinal);
}
