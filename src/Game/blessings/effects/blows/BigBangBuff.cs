using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

public sealed class BigBangBuff : BlessBuff
{
    /// <summary>No enemy bursts again sooner.</summary>
    public required float restSeconds;
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBigBangEffect(player, instance, this);
}

/// <summary>Whoever falls bursts, and whom that hits may burst in turn.</summary>
public sealed class ActiveBigBangEffect(Player player, BlessInstance instance, BigBangBuff buff)
    : BlessingEffect(player, instance)
{
    const float SecondsToNext = 0.1f;
    const int ManySpared = 100;

    /// <summary>The moment until which each enemy can't burst again.</summary>
    readonly Dictionary<Ref<Enemy>, double> _spared = [];
    float _chance;

    protected override void Begin()
    {
        OnEnemyDied(fallen => Explode(new(fallen.Object.Position, 0)));
        OnHit(MaybeChain);
    }

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void Explode(Vector3 place) =>
        InTurn(() =>
        {
            AttackData attack = buff.attacksByGrade.For(Instance);
            Hero.AttackSystem.GenerateAttack(attack, Hero, PowerFor(attack), new([place]));
            Sfx.PlayAt(SfxId.Blessing_BigBangExplosion, new(place.X, place.Y));
            FlashIcon();
        });

    void MaybeChain(IDamageable? target, DamageInfo hit)
    {
        if (!buff.attacksByGrade.Has(hit.AttackData) || EnemyOf(target) is not { } enemy)
            return;
        if (_spared.TryGetValue(enemy, out double until) && !Hero.Clock.IsOver(until))
            return;
        // Spared also when the chance fails, or a crowd would burst for ever.
        _spared[enemy] = Hero.Clock.Time + buff.restSeconds;
        if (!RollsUpTo(_chance))
            return;
        Run(Co_ExplodeSoon(new(enemy.Object.Position, 0)));
        if (_spared.Count > ManySpared)
            Forget();
    }

    IEnumerator Co_ExplodeSoon(Vector3 place)
    {
        yield return Wait.Seconds(SecondsToNext);
        Explode(place);
    }

    void Forget()
    {
        foreach ((Ref<Enemy> enemy, double until) in _spared)
            if (Hero.Clock.IsOver(until))
                _spared.Remove(enemy);
    }
}
