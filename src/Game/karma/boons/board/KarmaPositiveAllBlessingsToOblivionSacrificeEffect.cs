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
        AttributeSystem stats = player.AttributeSystem;
        stats.FixedMaxHpValue = FixedMaxHp;
        stats.FixedMoveSpeedRatio = fixedActionSpeedRatio;
        stats.FixedAttackSpeedRatio = fixedActionSpeedRatio;
        stats.SetDirty();
        if (player.HealthSystem is { IsInitialized: true } health)
            health.SetCurrentHealth(FixedMaxHp, health.CurrentShield);
    }

    public override void CleanUp(Player player)
    {
        AttributeSystem stats = player.AttributeSystem;
        stats.FixedMaxHpValue = TakeBack(stats.FixedMaxHpValue, FixedMaxHp);
        stats.FixedMoveSpeedRatio = TakeBack(stats.FixedMoveSpeedRatio, fixedActionSpeedRatio);
        stats.FixedAttackSpeedRatio = TakeBack(stats.FixedAttackSpeedRatio, fixedActionSpeedRatio);
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [(int)FixedMaxHp, Percent(fixedActionSpeedRatio)];
}
