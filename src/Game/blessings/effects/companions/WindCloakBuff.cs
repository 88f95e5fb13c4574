using System.Numerics;

public sealed class WindCloakBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveWindCloakEffect(player, instance);
}

/// <summary>When a projectile hits the hero, a wind around him stops the next ones for a while.</summary>
public sealed class ActiveWindCloakEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    static readonly Vector2 _chest = new(0, 0.33f);

    float _currentTime;

    protected override void Begin() => OnDamaged(Wrap);

    protected override void RecalculateStats() => _currentTime = ValueOf(BlessTag.Time);

    void Wrap(DamageInfo hit)
    {
        if (hit.AttackData?.behaviorModule is not ProjectileBehaviorModule || !(hit.IsFromTrap || IsFromFoe(hit)))
            return;
        // Each hit adds another wind, which ends by itself.
        Put(BlessEffectType.WindClock, Hero.Object.Position)
            .Need<WindCloakObject>()
            .Initialize(Hero, _chest, _currentTime);
        FlashIcon();
    }

    static bool IsFromFoe(DamageInfo hit) =>
        hit.Attacker is { IsAlive: true } attacker && attacker.Get<IAttacker>() is { Faction: Faction.Enemy };
}
