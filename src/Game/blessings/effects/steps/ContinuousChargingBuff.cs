using System.Collections;
using Engine;

public sealed class ContinuousChargingBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveContinuousChargingEffect(player, instance);
}

/// <summary>Every so often the hero is stronger for a while.</summary>
public sealed class ActiveContinuousChargingEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    const float AttackBonus = 0.3f,
        SecondsOfBonus = 5;

    BlessingClock _clock;
    float _currentTime;

    protected override void Begin() => Charge();

    protected override void RecalculateStats() => Keep(BlessTag.Time, ref _currentTime);

    public void Update(float deltaTime)
    {
        if (_clock.Tick(deltaTime, _currentTime))
            Charge();
    }

    void Charge() => Boost(Co_Charge());

    IEnumerator Co_Charge()
    {
        Ref<SceneObject> light = ShowOnHero(BlessEffectType.ContinuousCharge);
        try
        {
            yield return Co_SetStat(StatType.Attack, ModifierType.Percent, AttackBonus, SecondsOfBonus);
        }
        finally
        {
            Pool.Return(light.Now);
        }
    }
}
