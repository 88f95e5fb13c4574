using System.Collections;
using Engine;

public sealed class ShamanCharmBuff : BlessBuff
{
    /// <summary>The small light that hangs on the hero, and the flash that saves it.</summary>
    public required Template glow,
        rescue;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveShamanCharmEffect(player, instance, this);
}

/// <summary>Once, death leaves one point of life. Then the charm is gone.</summary>
public sealed class ActiveShamanCharmEffect(Player player, BlessInstance instance, ShamanCharmBuff buff)
    : BlessingEffect(player, instance)
{
    /// <summary>The charm can still save the hero. That is saved, and holds in the next session, too.</summary>
    bool HasCharge => Instance.customStateValue >= 1;

    protected override void Begin()
    {
        Listen(() => Hero.HealthSystem.OnFatalDamage += Rescue, () => Hero.HealthSystem.OnFatalDamage -= Rescue);
        if (!HasCharge)
            return;
        Ref<SceneObject> seen = ObjectPoolManager.Instance.Get(buff.glow, Hero.Object);
        AtEnd(() => Pool.Return(seen.Now));
    }

    protected override void RecalculateStats() { }

    bool Rescue(DamageInfo fatal)
    {
        if (!HasCharge || Hero is not { IsForcedDeathInProgress: false, HealthSystem: { CurrentHp: < 1 } health })
            return false;
        Instance.customStateValue = 0;
        health.SetCurrentHealth(1, health.CurrentShield);
        FlashIcon();
        Pool.Get(buff.rescue, Hero.Object.Position);
        Hero.Run(Co_EndSuffering(Hero));
        Hero.currentPlayerBlesses.RemoveConsumedBlessing(Instance);
        return true;
    }

    /// <summary>
    /// The blow that was forgiven brings its poison only now, and the last point of life would be gone a second later.
    /// </summary>
    static IEnumerator Co_EndSuffering(Player saved)
    {
        yield return null;
        saved.ConditionHandler.EndSuffering();
    }
}
