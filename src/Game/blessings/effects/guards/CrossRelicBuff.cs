/// <summary>
/// Cancels shield loss by chance. While the effect runs, LossFor answers the health system's shield
/// event: it gets the amount to be absorbed and returns the amount that the shield should lose.
/// </summary>
public sealed class CrossRelicBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveCrossRelicEffect(player, instance);
}

/// <summary>The shield may absorb a hit without losing anything.</summary>
public sealed class ActiveCrossRelicEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _chance;

    protected override void Begin()
    {
        Listen(
            () => Hero.HealthSystem.OnShieldTakingDamage += LossFor,
            () => Hero.HealthSystem.OnShieldTakingDamage -= LossFor
        );
    }

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    int LossFor(int absorbed)
    {
        // A failed roll must hand the amount back unchanged, since returning 0 is what spares the
        // shield.
        if (!Rolls(_chance))
            return absorbed;
        FlashIcon();
        Hero.HealthSystem.ShowBlock();
        return 0;
    }
}
