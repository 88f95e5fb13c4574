using System.Numerics;
using Engine;

public sealed class HectoKickBuff : BlessBuff
{
    public required AttackData procAttackData;

    /// <summary>Seen and heard where the kick lands.</summary>
    public required Template kick;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveHectoKickEffect(player, instance, this);
}

/// <summary>An enemy that the hero kills is kicked away, and its body hits everybody on its way.</summary>
public sealed class ActiveHectoKickEffect(Player player, BlessInstance instance, HectoKickBuff buff)
    : BlessingEffect(player, instance)
{
    const float TooShort = 0.0001f;

    float _damageRate;

    protected override void Begin()
    {
        EventManager events = EventManager.Instance;
        Listen(() => events.OnEnemyPreDeath += Kick, () => events.OnEnemyPreDeath -= Kick);
    }

    protected override void RecalculateStats() => _damageRate = ValueOf(BlessTag.Power);

    void Kick(Enemy fallen)
    {
        // The kick's damage belongs to the Power tag, so without that tag there is no kick.
        TagSet tags = Instance.ActiveTags;
        if (HasEnded || !(tags.Contains(BlessTag.Power) || tags.Contains(BlessTag.Oblivion)))
            return;
        if (fallen is EnemyBoss || fallen.data.gridSize != new Vector2Int(1, 1))
            return;
        if (
            fallen.HealthSystem.LastDamageInfo is not { Attacker: { IsAlive: true } attacker } hit
            || hit.AttackData == buff.procAttackData
            || attacker.Get<Player>() != Hero
        )
            return;
        Vector3 way =
            hit.IncomingDirection.LengthSquared() > TooShort
                ? hit.IncomingDirection
                : new(fallen.Object.Position - attacker.Position, 0);
        fallen.BeginHectoKickLaunch(
            Hero,
            buff.procAttackData,
            _damageRate,
            BlessingCardinalDirection.ToDirection(new(way.X, way.Y))
        );
        Pool.Get(buff.kick, fallen.Object.Position);
        FlashIcon();
    }
}
