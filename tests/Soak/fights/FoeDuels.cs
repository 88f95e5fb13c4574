using Engine;

/// <summary>A hero and one foe of each kind on plain floor.</summary>
sealed class FoeDuels(Template kind) : Duel(kind.Name)
{
    const int Columns = 11,
        Rows = 9;

    /// <summary>More than any blow takes, and whole again in the next step.</summary>
    public const float Health = 1_000_000;

    Enemy? _foe;

    public static IEnumerable<Duel> All(Content content) =>
        content
            .All<Template>()
            .Where(static kind => kind.Get<Enemy>() is not (null or EnemyBoss))
            .Select(static kind => new FoeDuels(kind));

    public override GameDriver Begin(int seed)
    {
        GameDriver driver = GameDriver.Start("ground", seed).LayFloor(Columns, Rows);
        driver.Put<Player>("warrior", Columns / 2, Rows / 2);
        driver.EnterRoom();
        _foe = null;
        return driver;
    }

    public override void Step(GameDriver driver, WarningWatch watch)
    {
        // Whoever it calls has a duel of its own, and would box in a hero who never strikes.
        foreach (Enemy called in GameManager.Instance.CurrentRoom.SpawnedEnemies.ToArray())
            if (!called.IsDie)
                called.HealthSystem.ForceKill();
        if (_foe?.Object.IsActive == true)
            return;
        // On the other side, or the hero would stand in his place.
        int column = GameManager.Instance.ActivePlayer.ThisGrid.x < Columns / 2 ? Columns - 2 : 1;
        _foe = driver.Put<Enemy>(kind.Name, column, Rows / 2);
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
