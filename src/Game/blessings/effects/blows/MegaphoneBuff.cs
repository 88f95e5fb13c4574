using System.Numerics;
using Engine;

public sealed class MegaphoneBuff : BlessBuff
{
    public required AttackData procAttackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMegaphoneEffect(player, instance, procAttackData);
}

/// <summary>
/// A critical hit may send a sound wave over the cells behind its target. The target itself isn't hit again.
/// </summary>
public sealed class ActiveMegaphoneEffect(Player player, BlessInstance instance, AttackData procAttackData)
    : CriticalAnswer(player, instance)
{
    protected override void RecalculateStats() => Chance = ValueOf(BlessTag.Chance);

    protected override bool IsOwn(AttackData? attack) => attack == procAttackData;

    protected override void Answer(Enemy enemy, IDamageable struck, DamageInfo hit)
    {
        Vector3 from = new(enemy.Object.Position, 0);
        Vector2 way = BlessingCardinalDirection.SnapToCardinal(Facing);
        // In whole cells: the area ends a little before their edges.
        float depth = MathF.Round(procAttackData.colliderData.customShapeSize.X);
        Hero.AttackSystem.GenerateCardinalAreaAttackTrigger(
            procAttackData,
            from + depth / 2 * new Vector3(way, 0),
            way,
            null,
            from,
            struck,
            Angles.Of(way)
        );
    }
}
