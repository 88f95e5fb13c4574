/*
 * Throws a shuriken from the hero's cell when a normal hit on an enemy wins its roll and the star
 * has somewhere to fly on to. MaybeThrow picks the attack for the grade, looks for a further
 * target and sets up the star in the callback of Launch.
 */
using System.Numerics;

public sealed class ShurikenBuff : BlessBuff
{
    public required AttacksByGrade attacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveShurikenEffect(player, instance, attacks);

    /// <summary>
    /// MaybeThrow casts the behavior module without a test, so every grade's attack must have a
    /// ShurikenBehaviorModule. A new attack without one is reported here.
    /// </summary>
    public override void Check(ContentCheck check)
    {
        base.Check(check);
        foreach (AttackData star in attacks.attacks)
            check.That(star.behaviorModule is ShurikenBehaviorModule, attacks);
    }
}

/// <summary>A normal hit may throw a shuriken, which flies on from enemy to enemy.</summary>
public sealed class ActiveShurikenEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : BlessingEffect(player, instance)
{
    float _chance;
    int _maxTargets;

    protected override void Begin() => OnNormalHit(MaybeThrow);

    protected override void RecalculateStats()
    {
        _chance = ValueOf(BlessTag.Chance);
        _maxTargets = CountOf(BlessTag.Scale);
    }

    void MaybeThrow(IDamageable? target, DamageInfo hit)
    {
        // The roll is made before the search for further targets, so a lucky roll may still come
        // to nothing.
        if (target is not { Faction: Faction.Enemy } || !Rolls(_chance))
            return;
        Vector3 from = new(CellPlace, 0),
            to = new(target.Object.Position, 0);
        AttackData attack = attacks.For(Instance);
        int radius = ((ShurikenBehaviorModule)attack.behaviorModule!).chainSearchRadius; // The buff checks this.
        // The enemy that was hit is passed along, since the star needs another one to fly on to.
        if (!ShurikenBehaviorModule.HasFlyableChainTarget(from, target.Object, radius))
            return;
        // A living target becomes the star's next stop, with no time left to wait. A dead one is
        // entered as already hit, so that the chain passes it over.
        Launch(attack, from, to, star =>
        {
            (star.maxChainCount, star.firstChainTarget) = (_maxTargets, target.Object);
            // The star hits the target first, unless the blow has already killed it.
            if (target.CurrentDurability > 0)
                (star.chainNextTargetPos, star.chainMoveTimer) = (to, 0);
            else
                star.alreadyHitTargets.Add(target.Object);
        });
        FlashIcon();
    }
}
