/// <summary>
/// The whole board matches everything, and the hero is left with a single point of health and slow feet.
/// </summary>
public sealed class KarmaPositiveAllBlessingsToOblivionSacrificeEffect : KarmaPositiveEffect
{
    const float FixedMaxHp = 1;

    public required float fixedActionSpeedRatio;

    public override void Apply(Player player)
    {
        KarmaPositiveRandomBlessingToOblivionEffect.Convert(player, static all => all);
        Reapply(player);
    }

    /// <summary>Limits the hero again. Blessings that he has won since then stay as they are.</summary>
    public override void Reapply(Player player)
    {
        player.AttributeSystem.Tune(this, tuning =>
        {
            tuning.FixedMaxHpValue = FixedMaxHp;
            (tuning.FixedMoveSpeedRatio, tuning.FixedAttackSpeedRatio) = (fixedActionSpeedRatio, fixedActionSpeedRatio);
        });
        player.AttributeSystem.SetDirty();
        if (player.HealthSystem is { IsInitialized: true } health)
            health.SetCurrentHealth(FixedMaxHp, health.CurrentShield);
    }

    public override object[] GetDescriptionArguments() => [(int)FixedMaxHp, Percent(fixedActionSpeedRatio)];
}
