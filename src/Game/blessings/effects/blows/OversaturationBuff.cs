using Engine;

public sealed class OversaturationBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveOversaturationEffect(player, instance);
}

/// <summary>A condition that befalls an enemy also befalls its neighbours, once the hero has hit that enemy.</summary>
public sealed class ActiveOversaturationEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    /// <summary>The enemies whose conditions are watched, each with what stops the watching.</summary>
    readonly Dictionary<Ref<Enemy>, Action> _heard = [];
    int _currentRangeRadius;

    protected override void Begin()
    {
        OnNormalHit(
            (target, _) =>
            {
                if (EnemyOf(target) is { } enemy)
                    Hear(enemy);
            }
        );
        AtEnd(() =>
        {
            foreach (Action stop in _heard.Values)
                stop();
        });
    }

    protected override void RecalculateStats() => _currentRangeRadius = CountOf(BlessTag.Scale) / 2;

    void Hear(Enemy enemy)
    {
        Ref<Enemy> life = enemy;
        if (HasEnded || _heard.ContainsKey(life))
            return;
        (ConditionHandler conditions, HealthSystem health) = (enemy.ConditionHandler, enemy.HealthSystem);
        conditions.OnStatusEffectApplied += Suffer;
        health.OnDied += Stop;
        _heard[life] = Unhear;

        void Suffer(Character target, ConditionData condition, int grade, object? source)
        {
            // Some enemies disappear without dying, and the pool gives their body to another one.
            if (life.Now is null)
                Stop();
            else
                Spread(target, condition, grade, source);
        }

        void Unhear()
        {
            conditions.OnStatusEffectApplied -= Suffer;
            health.OnDied -= Stop;
        }

        void Stop()
        {
            Unhear();
            _heard.Remove(life);
        }
    }

    /// <summary>
    /// Conditions that were spread by a copy of this blessing aren't spread any further. Nor are endless ones, since
    /// nobody would take them back: projectiles would miss the neighbours of a burrowed enemy for ever.
    /// </summary>
    void Spread(Character target, ConditionData condition, int grade, object? source)
    {
        if (
            source is ActiveOversaturationEffect
            || ActiveCondition.IsEndless(condition)
            || target is not Enemy { IsDie: false, ThisGrid: { } middle }
        )
            return;
        foreach (Grid cell in new CellSquare(middle, _currentRangeRadius))
        {
            if (cell.GridEntity is not Enemy { IsDie: false } near || near == target)
                continue;
            near.ConditionHandler.AddEffect(condition, Hero, this, grade);
            Hear(near);
        }
        FlashIcon();
    }
}
