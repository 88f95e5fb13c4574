/*
 * Raises the hero's critical rate for a limited time when an enemy's death wins a roll. Begin has
 * MaybeJuggle called at enemy deaths, and each success runs its own Co_Juggle. These coroutines
 * share one counter, from which Count works out a single stat value.
 */
using System.Collections;
using Engine;

public sealed class AcrobaticDaggerBuff : BlessBuff
{
    public required float criticalRateBonus;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveAcrobaticDaggerEffect(player, instance, this);
}

/// <summary>
/// An enemy's death may raise the critical rate for a while. Each bonus runs out by itself, so several add up.
/// </summary>
public sealed class ActiveAcrobaticDaggerEffect(Player player, BlessInstance instance, AcrobaticDaggerBuff buff)
    : BlessingEffect(player, instance)
{
    float _chance,
        _duration;
    int _running;

    protected override void Begin() => OnEnemyDied(MaybeJuggle);

    protected override void RecalculateStats()
    {
        _chance = ValueOf(BlessTag.Chance);
        _duration = ValueOf(BlessTag.Time);
    }

    void MaybeJuggle(Enemy enemy)
    {
        if (!RollsUpTo(_chance))
            return;
        Run(Co_Juggle());
        ShowOnHero(BlessEffectType.JugglingKnife);
        FlashIcon();
    }

    IEnumerator Co_Juggle()
    {
        Count(1);
        // The finally block takes this bonus away when the wait is over, and also if the coroutine
        // is disposed during it.
        try
        {
            yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(_duration));
        }
        finally
        {
            Count(-1);
        }
    }

    void Count(int more)
    {
        _running += more;
        // Passes the total of the running bonuses, not the change: with a bonus of 5, two running
        // give 10, and when one ends, 5.
        SetStat(StatType.CriticalRate, ModifierType.Const, buff.criticalRateBonus * _running);
    }
}
