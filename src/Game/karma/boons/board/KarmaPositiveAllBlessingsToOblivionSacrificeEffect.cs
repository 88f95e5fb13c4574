/// <summary>
/// The whole board matches everything, and the hero is left with a single point of health and slow feet.
/// </summary>
public sealed class KarmaPositiveAllBlessingsToOblivionSacrificeEffect : KarmaPositiveEffect
{
    const float FixedMaxHp = 1;

    /// <summary>Fewer blessings make no line, whatever they match.</summary>
    const int LeastBlessings = 3;

    public required float fixedActionSpeedRatio;

    protected override bool IsWorthIt => KarmaPositiveRandomBlessingToOblivionEffect.CanConvert(LeastBlessings);

    public override void Begin(WorkingCard card)
    {
        // Blessings that he has won since then stay as they are.
        if (card.IsNew)
            KarmaPositiveRandomBlessingToOblivionEffect.Convert(card.Hero, static all => all);
        card.TuneHero(tuning =>
        {
            tuning.FixedMaxHpValue = FixedMaxHp;
            (tuning.FixedMoveSpeedRatio, tuning.FixedAttackSpeedRatio) = (fixedActionSpeedRatio, fixedActionSpeedRatio);
        });
        if (card.Hero.HealthSystem is { IsInitialized: true } health)
            health.SetCurrentHealth(FixedMaxHp, health.CurrentShield);
    }

    public override object[] GetDescriptionArguments() => [(int)FixedMaxHp, Percent(fixedActionSpeedRatio)];
}
