using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

public sealed class BigBangBuff : BlessBuff
{
    /// <summary>How long an enemy that was hit by an explosion is spared from setting off another one.</summary>
    public required float restSeconds;
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBigBangEffect(player, instance, this);
}

/// <summary>Enemies explode when they die, and those whom the explosion hits may explode as well.</summary>
public sealed class ActiveBigBangEffect(Player player, BlessInstance instance, BigBangBuff buff)
    : BlessingEffect(player, instance)
{
    const float SecondsToNext = 0.1f;
    const int ManySpared = 100;

    /// <summary>Until when each enemy can't set off another explosion.</summary>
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
        // Also spared if the roll fails, or a crowd would go on exploding for ever.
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
