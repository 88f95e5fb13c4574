/*
 * Throws a series of lime powder bags at an enemy that takes a normal hit. MaybeThrow rolls once
 * and starts a routine, which brings one summon for each bag and lets it use the attack on that
 * enemy. The summoner is cleaned up when the effect ends.
 */
using System.Collections;
using Engine;

public sealed class LimePowderBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLimePowderEffect(player, instance, attackData);
}

/// <summary>A normal hit may throw some bags of lime powder after it.</summary>
public sealed class ActiveLimePowderEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    const float SequentialFireDelay = 0.1f;

    readonly Summoner _summoner = new(player, instance);
    float _chance;
    int _count;

    protected override void Begin()
    {
        OnNormalHit(MaybeThrow);
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats()
    {
        _chance = ValueOf(BlessTag.Chance);
        _count = CountOf(BlessTag.Scale);
    }

    void MaybeThrow(IDamageable? target, DamageInfo hit)
    {
        // The roll decides about the whole series, not about each bag, and isn't made for targets
        // that are no enemies.
        if (EnemyOf(target) is { } enemy && RollsUpTo(_chance))
            Run(Co_Throw(enemy));
    }

    IEnumerator Co_Throw(Ref<Enemy> meant)
    {
        // The enemy is looked up again before each bag, since it may die or vanish during the
        // wait. The count is copied at the start, so a recalculation only changes later series.
        // With a count of 3, bags come after about 0, 0.1 and 0.2 seconds.
        for (int left = _count; left > 0 && meant.Now is { IsDie: false } enemy; left--)
        {
            _summoner.Bring(
                (strength, _) =>
                {
                    _summoner.Use(attackData, strength, new([enemy]), PowerPercentFor(attackData));
                    FlashIcon();
                },
                enemy
            );
            yield return Wait.Seconds(SequentialFireDelay);
        }
    }
}
