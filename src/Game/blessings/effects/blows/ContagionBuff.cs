using Engine;

public sealed class ContagionBuff : BlessBuff
{
    /// <summary>
    /// How long an infected enemy can't be infected again. Otherwise a large crowd would stay ill for ever.
    /// </summary>
    public required float restSeconds;
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveContagionEffect(player, instance, this);
}

/// <summary>An enemy that is hurt by burning, bleeding or poison may infect others with it.</summary>
public sealed class ActiveContagionEffect(Player player, BlessInstance instance, ContagionBuff buff)
    : BlessingEffect(player, instance)
{
    /// <summary>Until when each enemy can't be infected again.</summary>
    readonly Dictionary<Ref<Enemy>, double> _resting = [];
    float _triggerChance;
    int _pelletCount;

    // All pieces in the air carry the illness that was spread last, whichever one they set out with.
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
        _triggerChance = ValueOf(BlessTag.Chance);
        _pelletCount = CountOf(BlessTag.Scale);
    }

    void MaybeSpread(Enemy enemy, ConditionData condition, int grade)
    {
        if (!Rolls(_triggerChance))
            return;
        (_pendingStatus, _pendingGrade) = (condition.statusTypeToApply, grade);
        Scatter(buff.attackData, enemy, _pelletCount);
        FlashIcon();
    }

    void Infect(IDamageable? target, DamageInfo hit)
    {
        // A piece may still be in the air from before this effect began.
        if (
            hit.AttackData != buff.attackData
            || _pendingStatus == StatusType.None
            || target is not { IsHittable: true }
        )
            return;
        if (
            EnemyOf(target) is not { ConditionHandler: var conditions } enemy
            || conditions.HasStatus(_pendingStatus)
            || _resting.GetValueOrDefault(enemy) > Hero.Clock.Time
        )
            return;
        _resting[enemy] = Hero.Clock.Time + buff.restSeconds;
        conditions.AddEffect(_pendingStatus, _pendingGrade, Hero, Instance);
    }
}
