/// <summary>A hero and one foe of each kind on plain floor.</summary>
sealed class FoeDuels(EnemyData kind) : Duel(kind.prefab.Name)
{
    const int Columns = 11,
        Rows = 9;

    /// <summary>More than any blow takes, and whole again in the next step.</summary>
    public const float Health = 1_000_000;

    Enemy? _foe;

    public static IEnumerable<Duel> All(Content content) =>
        content
            .All<EnemyData>()
            .Where(static kind => kind.bossBattleSettings is null)
            .Select(static kind => new FoeDuels(kind));

    public override GameDriver Begin()
    {
        GameDriver driver = GameDriver.Start("ground").LayFloor(Columns, Rows);
        driver.Put<Player>("warrior", Columns / 2, Rows / 2);
        driver.EnterRoom();
        _foe = null;
        return driver;
    }

    public override void Step(GameDriver driver, WarningWatch watch)
    {
        if (_foe?.Object.IsActive == true)
            return;
        _foe = driver.Put<Enemy>(kind.prefab.Name, 1, Rows / 2);
        // Whoever strikes only in death has to fall.
        if (_foe.deathAttackData is null)
            Strengthen(_foe);
    }

    /// <summary>Lets nothing kill him, although each hit is felt.</summary>
    public static void Strengthen(Character body)
    {
        body.AttributeSystem.SetBaseStat(StatType.Hp, Health);
        body.AttributeSystem.ForceRecalculate();
        body.HealthSystem.RestoreFullHealth();
    }
}
