using Engine;

public sealed class WindHammerBuff : BlessBuff
{
    public required float damageBonus;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveWindHammerEffect(player, instance, this);
}

/// <summary>After a certain number of steps the next normal attack does more damage.</summary>
public sealed class ActiveWindHammerEffect(Player player, BlessInstance instance, WindHammerBuff buff)
    : BlessingEffect(player, instance)
{
    readonly StackCounter _steps = new(player);
    int _moveThreshold;
    bool _isCharged;
    Ref<SceneObject> _glow;

    protected override void Begin()
    {
        OnStep(Step);
        OnBeforeHit(Empower);
        OnNormalHit(Discharge);
        AtEnd(HideGlow);
    }

    protected override void RecalculateStats() => _moveThreshold = CountOf(BlessTag.Scale);

    void Step()
    {
        if (_isCharged)
            return;
        _steps.Gain();
        if (_steps.Count < _moveThreshold)
            return;
        _isCharged = true;
        _steps.Lose();
        _glow = ShowOnHero(BlessEffectType.WindCharge);
    }

    void Empower(IDamageable? target, AttackInstance attack)
    {
        if (_isCharged && target is { IsHittable: true } and not GridFeature && Hero.IsNormalAttackData(attack.Data))
            attack.AddOneTimeModifier(new(this, BonusType.PercentDamage, buff.damageBonus));
    }

    /// <summary>
    /// Hits on pots and walls don't use up the charge. Hits on enemies do, even if the enemy is dead by now.
    /// </summary>
    void Discharge(IDamageable? target, DamageInfo hit)
    {
        if (!_isCharged || target is null or GridFeature)
            return;
        Put(BlessEffectType.WindHammer, target.Object.Position);
        _isCharged = false;
        HideGlow();
        FlashIcon();
    }

    void HideGlow() => Pool.Return(_glow.Now);
}
