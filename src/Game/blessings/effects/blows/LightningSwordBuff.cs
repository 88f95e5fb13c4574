using System.Numerics;

public sealed class LightningSwordBuff : BlessBuff
{
    public required AttacksByGrade attacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLightningSwordEffect(player, instance, attacks);
}

/// <summary>
/// From whom a normal hit meets, lightning springs to those around him. With nobody there it stays away.
/// </summary>
public sealed class ActiveLightningSwordEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : BlessingEffect(player, instance)
{
    int _maxTargets;

    protected override void Begin() => OnNormalHit(Strike);

    protected override void RecalculateStats() => _maxTargets = CountOf(BlessTag.Scale);

    void Strike(IDamageable? target, DamageInfo hit)
    {
        if (target is not { Faction: Faction.Enemy })
            return;
        AttackSystem system = Hero.AttackSystem;
        AttackData attack = attacks.For(Instance);
        Vector3 place = new(target.Object.Position, 0);
        if (!LightningSwordBehaviorModule.HasChainableEnemyNear(place, target.Object))
            return;
        system.PendingLightningSwordPrimaryTarget = target.Object;
        system.PendingLightningSwordMaxChain = _maxTargets;
        try
        {
            system.CreateModuleExecutor(attack, Hero, null, place, place, [PowerFor(attack)]);
        }
        // The next attack must not begin there, too.
        finally
        {
            (system.PendingLightningSwordPrimaryTarget, system.PendingLightningSwordMaxChain) = (null, -1);
        }
        FlashIcon();
    }
}
