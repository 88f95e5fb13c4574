using System.Numerics;
using Audio.SFX;

public sealed class LargeNailBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) => new ActiveLargeNailEffect(player, instance, attackData);
}

/// <summary>A critical hit may be followed by a large nail.</summary>
public sealed class ActiveLargeNailEffect(Player player, BlessInstance instance, AttackData attackData) : BlessingEffect(player, instance)
{
    const float Reach = 6, Cooldown = 0.3f, TooNear = 0.0001f;

    float _chance;
    double _nextTime;

    protected override void Begin() => OnCriticalHit(MaybeThrow);

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance) ?? 0;

    void MaybeThrow(IDamageable? target, DamageInfo hit)
    {
        if (hit.AttackData == attackData || target is not { IsHittable: true } || EnemyOf(target) is not { } enemy || !Hero.Clock.IsOver(_nextTime) || !Rolls(_chance)) return;
        Vector3 from = new(CellPlace, 0), way = (hit.HitPoint.LengthSquared() > TooNear ? hit.HitPoint : CellOf(enemy)) - from;
        way = way.LengthSquared() < TooNear ? Facing : Vector3.Normalize(way);
        Hero.AttackSystem?.GenerateAttack(attackData, Hero, PowerFor(attackData), new([from + Reach * way]));
        _nextTime = Hero.Clock.Time + Cooldown;
        Sfx.PlayAt(SfxId.Blessing_Javelin, CellPlace);
        FlashIcon();
    }
}
