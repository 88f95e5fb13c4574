/*
 * Sends two further attacks out from the struck enemy when a normal hit wins its roll. MaybeSplit
 * takes the line from the hero to the enemy and turns it by 45 degrees to either side. Both
 * attacks start at the enemy and share one power modifier.
 */
using System.Numerics;

public sealed class FissionCoreBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveFissionCoreEffect(player, instance, attackData);
}

/// <summary>A normal hit may split two pieces off its target. They fly on behind it, one to each side.</summary>
public sealed class ActiveFissionCoreEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    const float FragmentAngleOffset = MathF.PI / 4,
        Reach = 10,
        TooNear = 0.00001f;

    float _chance;

    protected override void Begin() => OnNormalHit(MaybeSplit);

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void MaybeSplit(IDamageable? target, DamageInfo hit)
    {
        if (target?.Object.GetInParents<Enemy>() is not { } enemy || !RollsUpTo(_chance))
            return;
        Vector3 from = new(enemy.Object.Position, 0),
            way = from - Place;
        // If hero and enemy stand on the same spot, the line between them has no usable direction,
        // so the hero's facing replaces it.
        if (way.Length() <= TooNear)
            way = Facing;
        // Only the angle is used from here on, so the length of the line doesn't matter. For an
        // enemy straight to the right the angle is 0, and the pieces aim at about (7.07, 7.07) and
        // (7.07, -7.07) from it.
        float angle = MathF.Atan2(way.Y, way.X);
        AttackModifier[] power = [PowerFor(attackData)];
        foreach (float aside in (ReadOnlySpan<float>)[FragmentAngleOffset, -FragmentAngleOffset])
        {
            (float sin, float cos) = MathF.SinCos(angle + aside);
            Hero.AttackSystem.CreateModuleExecutor(
                attackData,
                enemy,
                null,
                from + Reach * new Vector3(cos, sin, 0),
                from,
                power
            );
        }
        FlashIcon();
    }
}
