using System.Numerics;

public sealed class MegaphoneBuff : BlessBuff
{
    public required AttackData procAttackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) => new ActiveMegaphoneEffect(player, instance, procAttackData);
}

/// <summary>A critical hit may be heard behind its target, as far as the hero looks. Whoever was hit himself is spared.</summary>
public sealed class ActiveMegaphoneEffect(Player player, BlessInstance instance, AttackData procAttackData) : BlessingEffect(player, instance)
{
    const float DefaultProcChance = 0.2f, AreaDepthTiles = 3, Cooldown = 0.3f;

    float _chance;
    double _nextTime;

    protected override void Begin() => OnCriticalHit(MaybeCall);

    protected override void RecalculateStats() => _chance = NearestValueOf(BlessTag.Chance, DefaultProcChance);

    void MaybeCall(IDamageable? target, DamageInfo hit)
    {
        if (hit.AttackData == procAttackData || target is not { IsHittable: true } || EnemyOf(target) is not { } enemy || !Hero.Clock.IsOver(_nextTime) || !Rolls(_chance)) return;
        Vector3 from = new(enemy.Object.Position, 0);
        Vector2 way = BlessingCardinalDirection.SnapToCardinal(Hero.Direction == Direction.Common ? from - Place : Facing);
        Hero.AttackSystem?.GenerateCardinalAreaAttackTrigger(procAttackData, from + AreaDepthTiles / 2 * new Vector3(way, 0), way, null, from, target,
            BlessingCardinalDirection.GetZRotationForCardinal(way) + 90);
        _nextTime = Hero.Clock.Time + Cooldown;
        FlashIcon();
    }
}
