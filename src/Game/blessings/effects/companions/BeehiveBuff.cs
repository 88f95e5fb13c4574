/*
 * Shows a honeycomb beside the hero for as long as the blessing lasts, and answers normal hits
 * with bees. Begin registers MaybeSwarm, which rolls the chance and asks the summoner for each
 * bee; the summoner hands a strength to Send, which launches the attack. RecalculateStats supplies
 * the chance and the number of bees from the blessing's tags.
 */
using System.Numerics;
using Audio.SFX;
using Engine;

public sealed class BeehiveBuff : BlessBuff
{
    public required AttackData beeAttackData;

    /// <summary>An attack that never hits: it says how the honeycomb follows the hero.</summary>
    public required AttackData honeyCombAttackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBeehiveEffect(player, instance, this);
}

/// <summary>A honeycomb accompanies the hero. A normal hit may send its bees at the enemy.</summary>
public sealed class ActiveBeehiveEffect(Player player, BlessInstance instance, BeehiveBuff buff)
    : BlessingEffect(player, instance)
{
    const float SpawnRadius = 1.5f;

    readonly Summoner _summoner = new(player, instance);
    float _chance;
    int _bees;

    protected override void Begin()
    {
        OnNormalHit(MaybeSwarm);
        AtEnd(_summoner.CleanUp);
        KeepHoneyComb();
    }

    protected override void RecalculateStats()
    {
        _chance = ValueOf(BlessTag.Chance);
        _bees = CountOf(BlessTag.Scale);
    }

    void KeepHoneyComb()
    {
        Show(BlessEffectType.HoneyComb, Hero.Object.Position)
            .Need<ModuleExecutor>()
            .Initialize(
                new(
                    Hero.AttackSystem,
                    buff.honeyCombAttackData,
                    new(buff.honeyCombAttackData, Hero.Clock.Time),
                    Hero,
                    Place,
                    Hero.Object
                ),
                null
            );
    }

    void MaybeSwarm(IDamageable? target, DamageInfo hit)
    {
        // The enemy is checked first, so hits on other things cost no roll. One roll decides about
        // the whole swarm, not about each bee.
        if (target?.Object.Get<Enemy>() is not { } enemy || !Rolls(_chance))
            return;
        Sfx.PlayAt(SfxId.Blessing_Beehive_BeeSummon, CellPlace);
        for (int i = 0; i < _bees; i++)
            _summoner.Bring((strength, _) => Send(enemy, strength), enemy);
    }

    void Send(Enemy enemy, float strength)
    {
        // Each bee starts at a random point on a circle round the enemy and flies to its centre. A
        // part of 0.25 is a quarter turn, so it starts 1.5 cells along Y.
        Vector3 at = new(enemy.Object.Position, 0);
        (float sin, float cos) = MathF.SinCos(Game.Of<IChance>().Part() * MathF.Tau);
        _summoner.Send(
            buff.beeAttackData,
            strength,
            at + SpawnRadius * new Vector3(cos, sin, 0),
            at,
            enemy.Object,
            PowerPercentFor(buff.beeAttackData)
        );
        FlashIcon();
    }
}
