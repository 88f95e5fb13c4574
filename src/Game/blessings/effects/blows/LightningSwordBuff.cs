/*
 * Starts a chain of lightning at an enemy that takes a normal hit, provided there is another one
 * for it to jump to. The first target and the limit of the chain reach the attack through two
 * fields of the hero's AttackSystem, which hold them only while the executor is being created.
 */
using System.Numerics;

public sealed class LightningSwordBuff : BlessBuff
{
    public required AttacksByGrade attacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLightningSwordEffect(player, instance, attacks);
}

/// <summary>From an enemy that is hit, lightning jumps to others nearby. If there are none, nothing happens.</summary>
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
        // Checked before anything is set or created, so a lone enemy costs neither an attack nor a
        // flash of the icon.
        if (!LightningSwordBehaviorModule.HasChainableEnemyNear(place, target.Object))
            return;
        // Both fields must be set before CreateModuleExecutor, because its arguments carry neither
        // value. Whatever needs them has to read them during that call, since they are reset as
        // soon as it returns.
        system.PendingLightningSwordPrimaryTarget = target.Object;
        system.PendingLightningSwordMaxChain = _maxTargets;
        try
        {
            system.CreateModuleExecutor(attack, Hero, null, place, place, [PowerFor(attack)]);
        }
        // Otherwise the next attack would begin there, too.
        finally
        {
            (system.PendingLightningSwordPrimaryTarget, system.PendingLightningSwordMaxChain) = (null, -1);
        }
        FlashIcon();
    }
}
