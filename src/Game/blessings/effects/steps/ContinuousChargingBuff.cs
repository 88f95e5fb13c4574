/*
 * Raises the hero's attack by a percentage for bonusSeconds, once when the effect begins and again
 * whenever the clock completes an interval. Begin and Update both go through Charge, which hands
 * Boost a coroutine that shows a light and holds the bonus.
 */
using System.Collections;
using Engine;

public sealed class ContinuousChargingBuff : BlessBuff
{
    public required float attackBonus,
        bonusSeconds;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveContinuousChargingEffect(player, instance, this);
}

/// <summary>From time to time the hero strikes harder for a while.</summary>
public sealed class ActiveContinuousChargingEffect(Player player, BlessInstance instance, ContinuousChargingBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    BlessingClock _clock;
    float _currentTime;

    protected override void Begin() => Charge();

    protected override void RecalculateStats() => _currentTime = ValueOf(BlessTag.Time);

    public void Update(float deltaTime)
    {
        // The interval is passed at each tick, so a recalculated time counts from the next call.
        if (_clock.Tick(deltaTime, _currentTime))
            Charge();
    }

    void Charge() => Boost(Co_Charge());

    IEnumerator Co_Charge()
    {
        Ref<SceneObject> light = ShowOnHero(BlessEffectType.ContinuousCharge);
        try
        {
            yield return Co_SetStat(StatType.Attack, ModifierType.Percent, buff.attackBonus, buff.bonusSeconds);
        }
        finally
        {
            // In a finally block, so that the light also goes back to the pool if the coroutine is
            // disposed early.
            Pool.Return(light.Now);
        }
    }
}
