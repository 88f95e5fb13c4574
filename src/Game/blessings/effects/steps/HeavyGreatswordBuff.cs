using System.Numerics;
using Engine;

public sealed class HeavyGreatswordBuff : BlessBuff
{
    /// <summary>Added to the sword's damage: with 1 it strikes twice as hard as its attack says.</summary>
    public required float damageBonus;
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveHeavyGreatswordEffect(player, instance, this);
}

/// <summary>
/// If the hero hasn't hit anybody for a while, his next hit brings a huge sword down on everybody around.
/// </summary>
public sealed class ActiveHeavyGreatswordEffect(Player player, BlessInstance instance, HeavyGreatswordBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    float _chargeTime;
    double _lastAttackTime;
    bool _isCharged;
    Ref<SceneObject> _sword;

    protected override void Begin()
    {
        _lastAttackTime = Hero.Clock.Time;
        OnNormalHit(Discharge);
        AtEnd(HideSword);
    }

    protected override void RecalculateStats() => _chargeTime = ValueOf(BlessTag.Time);

    public void Update(float deltaTime)
    {
        if (_isCharged || BlessingTimeHelper.GetScaledElapsedTime(_lastAttackTime) < _chargeTime)
            return;
        _isCharged = true;
        _sword = ShowOnHero(BlessEffectType.HeavyGreatswordCharge);
    }

    void Discharge(IDamageable? target, DamageInfo hit)
    {
        _lastAttackTime = Hero.Clock.Time;
        if (!_isCharged)
            return;
        _isCharged = false;
        HideSword();
        Vector3 place = target?.Object is { IsAlive: true } struck ? new(struck.Position, 0) : Place;
        Hero.AttackSystem.GenerateAttack(
            buff.attacksByGrade.For(Instance),
            Hero,
            new(this, BonusType.PercentDamage, buff.damageBonus),
            new([place])
        );
        FlashIcon();
    }

    void HideSword() => Pool.Return(_sword.Now);
}
