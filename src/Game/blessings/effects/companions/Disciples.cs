using Engine;

/// <summary>
/// Dead enemies that have risen to fight for the hero, until their time is over or he sends them away.
/// </summary>
sealed class Disciples(Player hero, ProofOfFaithBuff buff)
{
    const float DiscipleImmortalPadSeconds = 0.05f,
        DiscipleHitExpireDelaySeconds = 0.8f;

    readonly List<Disciple> _all = [];

    /// <summary>Raises a disciple on that cell, or else beside it.</summary>
    public bool TryRaise(EnemyType kind, Grid cell)
    {
        if (
            hero.IsDie
            || FindSpawnGrid(cell) is not { } free
            || DataManager.Instance.EnemyDB.GetEnemyByID((int)kind) is not { } entry
        )
            return false;
        Enemy enemy = Pool.Get(entry.prefab, new(free.x, free.y)).Need<Enemy>();
        if (!enemy.Initialize(free))
        {
            Pool.Return(enemy.Object);
            return false;
        }
        enemy.enemyData = entry;
        enemy.isSummonedEnemy = true;
        enemy.IsDisciple = true;
        if (enemy.Object.Get<Offspring>() is { } offspring)
            offspring.IsSuppressed = true;
        // Charmed before it is registered: karma turns some newly registered enemies into elites.
        enemy.ConditionHandler.AddEffectUntilRemoved(StatusType.Charm, buff.charmGrade, hero, this);
        GameManager.Instance.CurrentRoom?.RegisterSpawnedEnemy(enemy, countTowardsClear: false);
        double now = hero.Clock.Time;
        _all.Add(new(enemy, now + DiscipleHitExpireDelaySeconds, now + buff.charmDurationSeconds));
        if (!IsCharmed(enemy))
        {
            Release(enemy);
            return false;
        }
        enemy.HealthSystem.ApplyImmortal(buff.charmDurationSeconds + DiscipleImmortalPadSeconds);
        HitAsHard(enemy);
        (enemy.Object.Get<DiscipleLook>() ?? enemy.Object.Add<DiscipleLook>()).Begin(enemy);
        Pool.Get(buff.risePrefab, new(free.x, free.y));
        return true;
    }

    /// <summary>Removes disciples whose time is over, or who are no longer charmed.</summary>
    public void Check()
    {
        for (int i = _all.Count - 1; i >= 0; i--)
            if (_all[i].Who.Now is not { IsDie: false } enemy)
                _all.RemoveAt(i);
            else if (hero.Clock.IsOver(_all[i].End) || !IsCharmed(enemy))
                Release(enemy);
    }

    /// <summary>
    /// Sends a disciple away that the hero has hit. Hits right after it has risen don't count: they were meant for the
    /// enemy that it was.
    /// </summary>
    public void Dismiss(Enemy struck)
    {
        foreach (Disciple disciple in _all)
            if (disciple.Who.Now == struck && hero.Clock.IsOver(disciple.CanBeDismissed))
            {
                Release(struck);
                return;
            }
    }

    public void ReleaseAll()
    {
        foreach (Disciple disciple in _all.ToArray())
            if (disciple.Who.Now is { } enemy)
                Release(enemy);
        _all.Clear();
    }

    void Release(Enemy enemy)
    {
        _all.RemoveAll(disciple => disciple.Who.Now == enemy);
        if (enemy.IsDie)
            return;
        Pool.Get(buff.farewellPrefab, enemy.Object.Position);
        enemy.HealthSystem.ReleaseImmortal();
        enemy.HealthSystem.ForceKill();
    }

    /// <summary>Makes a disciple hit as hard as the blessing says, whatever the enemy's own strength.</summary>
    void HitAsHard(Enemy enemy)
    {
        float wanted = Math.Max(0, hero.AttributeSystem.GetCalculateStat(StatType.Attack) * buff.attackPowerMultiplier),
            usual = enemy.AttributeSystem.GetCalculateStat(StatType.Attack);
        enemy.AttributeSystem.AddModifier(
            StatType.Attack,
            usual > 0.01f
                ? new(wanted / usual - 1, ModifierType.Percent, this, StatModifierLayer.Run)
                : new(wanted, ModifierType.Const, this, StatModifierLayer.Run)
        );
    }

    static bool IsCharmed(Enemy enemy) => enemy.ConditionHandler.HasStatus(StatusType.Charm);

    static Grid? FindSpawnGrid(Grid cell)
    {
        if (cell.IsFree)
            return cell;
        foreach (Vector2Int side in Grid.Sides)
            if (GridRepository.Instance.GetGridAt(cell.pos + side) is { IsFree: true } beside)
                return beside;
        return null;
    }

    readonly record struct Disciple(Ref<Enemy> Who, double CanBeDismissed, double End);
}
