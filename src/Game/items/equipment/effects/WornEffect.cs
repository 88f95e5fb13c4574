using Engine;
using static EquipmentSpecialEffectType;

/// <summary>
/// One effect of one worn piece. It is made anew whenever the equipment changes, so what must outlast that belongs to
/// the hero, like <see cref="CriticalStorm"/>.
/// </summary>
abstract class WornEffect(WornOptions worn)
{
    protected EquipmentInstance Piece => worn.Piece;
    protected EquipmentSpecialEffectRuntime Wearer => worn.Wearer;
    protected Player Hero => worn.Wearer.Hero;

    /// <summary>How large a shield it gives, as a part of the hero's health.</summary>
    public virtual float ShieldPart => 0;

    public static WornEffect Of(WornOptions worn) =>
        worn.All[0].specialEffectType switch
        {
            MaxHpShieldPercent => new ShieldEffect(worn),
            HealthRatioAboveStatBuff => new ConditionalBonus(worn, static (hero, part) => hero.HealthRatio >= part),
            HealthRatioBelowStatBuff => new ConditionalBonus(worn, static (hero, part) => hero.HealthRatio <= part),
            HasShieldStatBuff => new ConditionalBonus(worn, static (hero, _) => hero.CurrentShield > 0),
            OnAttackApplyConditionChance => new ConditionEffect(worn),
            OnNormalAttackHealChance => new HealingEffect(worn),
            OnCriticalGrantNextAttackCritical => new StormEffect(worn),
            OnCriticalTimedStatBuff => new GustEffect(worn),
            None => throw new ArgumentException($"{worn.Piece.Data.Name} has an option without an effect"),
        };

    /// <summary>Called for each hit of a normal attack or a skill, critical or not.</summary>
    public virtual void Struck(IDamageable? target) { }

    /// <summary>Called after <see cref="Struck"/> for a critical hit.</summary>
    public virtual void StruckCritically(in DamageInfo hit) { }

    /// <summary>Shows the player which piece has just had its effect.</summary>
    protected void Flash() => EventManager.Instance.OnBlessingEffectActivated?.Invoke(Piece.Data.itemIcon);

    protected static bool Happens(float chance) => Game.Of<IChance>().NextDouble() < chance;
}
