using System.Collections;
using Engine;

public sealed class ShamanCharmBuff : BlessBuff
{
    /// <summary>A small light on the hero while the charm can save him, and the flash when it does.</summary>
    public required Template glow,
        rescue;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveShamanCharmEffect(player, instance, this);
}

/// <summary>Saves the hero once from death, with one point of life left. After that the charm is gone.</summary>
public sealed class ActiveShamanCharmEffect(Player player, BlessInstance instance, ShamanCharmBuff buff)
    : BlessingEffect(player, instance)
{
    /// <summary>Whether the charm can still save the hero. This is stored in the save.</summary>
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
    /// The blow that should have killed the hero adds its poison only after this, and that would kill him a second
    /// later.
    /// </summary>
    static IEnumerator Co_EndSuffering(Player saved)
    {
        yield return null;
        saved.ConditionHandler.EndSuffering();
    }
}
