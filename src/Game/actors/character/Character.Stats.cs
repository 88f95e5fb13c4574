/// <summary>The stats from which a character starts, and those that it has now.</summary>
public abstract partial class Character
{
    public virtual float BaseMaxHp => data.maxHp;
    /// <summary>
    /// Follows BaseMaxHp unless overridden itself, so a subclass that changes only that one changes
    /// both.
    /// </summary>
    public virtual double BaseMaxHp64 => BaseMaxHp;

    /// <summary>True for raid bosses, whose health usual numbers can't hold.</summary>
    public virtual bool UseExtendedBossHealth => false;
    public virtual float BaseAttackDamage => data.attackDamage;

    // Speeds are multipliers; the record holds how long a step and an attack last at speed 1.
    public virtual float BaseMoveSpeed => 1;
    public virtual float BaseAttackSpeed => 1;

    public virtual float BaseEnergy => data.energy;
    public virtual float BaseDefenceRate => data.defenceRate;
    public virtual float BaseDamageReductionRate => data.damageReductionRate;
    public virtual float BaseCriticalRate => data.criticalRate;
    public virtual float BaseCriticalDamage => data.criticalDamageRate;
    public virtual float BaseChargeTime => data.chargeTime;
    /// <summary>
    /// Doesn't go through Stat as MaxHp does; Initialize hands it to HealthSystem as a function.
    /// </summary>
    public virtual float StartShield => data.startShield;
    /// <summary>
    /// Speeds up moves and attacks together, as a factor in both effective velocities below.
    /// Initialize also divides the step time given to MoveSystem by it.
    /// </summary>
    protected virtual float GameplayActionSpeedMultiplier => 1;

    /// <summary>
    /// Asks AttributeSystem at every read and keeps nothing here, so two reads may differ if a stat
    /// changes in between.
    /// </summary>
    public float MaxHp => Stat(StatType.Hp);
    public float MaxEnergy => Stat(StatType.Energy);
    public float DefenceRate => Stat(StatType.DefenceRate);
    public float AttackDamage => Stat(StatType.Attack);
    /// <summary>
    /// The cast cuts off the fraction instead of rounding: 12.9 becomes 12.
    /// </summary>
    public int IntAttackDamage => (int)AttackDamage;
    public float MoveSpeed => Stat(StatType.MoveSpeed);
    public float CriticalRate => Stat(StatType.CriticalRate);
    public float CriticalDamage => Stat(StatType.CriticalDamage);
    public float AttackSpeed => Stat(StatType.AttackSpeed);
    public float ChargeTime => Stat(StatType.ChargeTime);
    public float DamageReductionRate => Stat(StatType.DamageReductionRate);
    public float AllDamage => Stat(StatType.AllDamage);
    public float BossDamage => Stat(StatType.BossDamage);
    public float NormalMonsterDamage => Stat(StatType.NormalMonsterDamage);
    public float SkillDamage => Stat(StatType.SkillDamage);
    public float NormalAttackDamage => Stat(StatType.NormalAttackDamage);

    public int CurrentHp => HealthSystem.CurrentHp;
    public int CurrentShield => HealthSystem.CurrentShield;

    /// <summary>
    /// Divides times: MoveSpeed 1.5 with a multiplier of 2 gives 3, so a step of 0.3 seconds takes
    /// 0.1. It may be zero or less, so pass it through UsableVelocity before dividing.
    /// </summary>
    protected float EffectiveMoveVelocity => MoveSpeed * GameplayActionSpeedMultiplier;
    /// <summary>
    /// Slide attacks and the speed of the attack clip both divide by this, so an override changes
    /// them together while AttackSpeed stays as it is.
    /// </summary>
    protected virtual float EffectiveAttackVelocity => AttackSpeed * GameplayActionSpeedMultiplier;

    float Stat(StatType stat) => AttributeSystem.GetCalculateStat(stat);
}
