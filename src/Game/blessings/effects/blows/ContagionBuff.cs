using Engine;

public sealed class ContagionBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveContagionEffect(player, instance, attackData);
}

/// <summary>Whoever burns, bleeds or is poisoned may infect others with it.</summary>
public sealed class ActiveContagionEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    const float UsualChance = 0.3f,
        UsualPellets = 2,
        RestSeconds = 5;

    /// <summary>Until when each is spared: without a rest a large crowd would be ill for ever.</summary>
    readonly Dictionary<Ref<Enemy>, double> _resting = [];
    float _triggerChance;
    int _pelletCount;

    // What flies brings the newest one, whatever it set out with.
    StatusType _pendingStatus;
    int _pendingGrade;

    protected override void Begin()
    {
        OnHit(Infect);
        OnConditionHurts(MaybeSpread);
        OnRoomEnter(_resting.Clear, alsoResumed: true);
    }

    protected override void RecalculateStats()
    {
        _triggerChance = ValueOf(BlessTag.Chance) ?? UsualChance;
        _pelletCount = (int)MathF.Round(ValueOf(BlessTag.Scale) ?? UsualPellets);
    }

    void MaybeSpread(Enemy enemy, ConditionData condition, int grade)
    {
        if (!Rolls(_triggerChance))
            return;
        (_pendingStatus, _pendingGrade) = (condition.statusTypeToApply, grade);
        Scatter(attackData, enemy, _pelletCount);
        FlashIcon();
    }

    void Infect(IDamageable? target, DamageInfo hit)
    {
        if (hit.AttackData != attackData || _pendingStatus == StatusType.None || target is not { IsHittable: true })
            return;
        if (
            EnemyOf(target) is not { ConditionHandler: var conditions } enemy
            || conditions.HasStatus(_pendingStatus)
            || _resting.GetValueOrDefault(enemy) > Hero.Clock.Time
        )
            return;
        _resting[enemy] = Hero.Clock.Time + RestSeconds;
        conditions.AddEffect(_pendingStatus, _pendingGrade, Hero, Instance);
    }
}
