/*
 * Answers a critical hit with a nail attack, placed six units from the hero's cell in the
 * direction of the blow. The base class gets the chance and the test for the nail's own hits from
 * here, and Answer works out the place.
 */
using System.Numerics;
using Audio.SFX;

public sealed class LargeNailBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLargeNailEffect(player, instance, attackData);
}

/// <summary>A critical hit may throw a large nail after it.</summary>
public sealed class ActiveLargeNailEffect(Player player, BlessInstance instance, AttackData attackData)
    : CriticalAnswer(player, instance)
{
    /// <summary>
    /// TooNear is compared with squared lengths, so it stands for a distance of 0.01.
    /// </summary>
    const float Reach = 6,
        TooNear = 0.0001f;

    protected override void RecalculateStats() => Chance = ValueOf(BlessTag.Chance);

    protected override bool IsOwn(AttackData? attack) => attack == attackData;

    protected override void Answer(Enemy enemy, IDamageable struck, DamageInfo hit)
    {
        // A hit point at the origin counts as missing, and the enemy's cell is used instead.
        Vector3 from = new(CellPlace, 0),
            way = (hit.HitPoint.LengthSquared() > TooNear ? hit.HitPoint : CellOf(enemy)) - from;
        // Normalizing a zero vector would give NaN, so Facing steps in when the aim is the hero's
        // own cell.
        way = way.LengthSquared() < TooNear ? Facing : Vector3.Normalize(way);
        // From (2, 3) with way (1, 0), the nail is aimed at (8, 3), however near the enemy is.
        Hero.AttackSystem.GenerateAttack(attackData, Hero, PowerFor(attackData), new([from + Reach * way]));
        Sfx.PlayAt(SfxId.Blessing_Javelin, CellPlace);
    }
}
