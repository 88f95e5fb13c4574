/*
 * Throws a boomerang when a normal hit wins its roll, aimed at a point 5 units away from the hero.
 */
using System.Numerics;
using Audio.SFX;

public sealed class BoomerangBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBoomerangEffect(player, instance, attackData);
}

/// <summary>A normal hit may throw a boomerang in the direction in which the hero looks.</summary>
public sealed class ActiveBoomerangEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    const float Reach = 5;

    float _chance;

    protected override void Begin()
    {
        AddDamage(attackData);
        OnNormalHit(MaybeThrow);
    }

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void MaybeThrow(IDamageable? target, DamageInfo hit)
    {
        if (!Rolls(_chance))
            return;
        // The direction is read now, but Place only when the delayed step runs. A hero who turns
        // in between doesn't change the direction, while one who moves shifts the point that is
        // aimed at.
        Vector3 way = Facing;
        NextStep(() => Strike(attackData, Place + Reach * way, SfxId.Blessing_Boomerang_Spawn));
    }
}
