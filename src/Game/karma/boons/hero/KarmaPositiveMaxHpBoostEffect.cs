/// <summary>
/// Raises health by a percentage. Unlike the stat boosts that keep the base class's answer, it
/// stays out of the tutorial.
/// </summary>
public sealed class KarmaPositiveMaxHpBoostEffect : KarmaPositiveStatBoostEffect
{
    public required float bonusMaxHp;

    /// <summary>In the tutorial every card costs health.</summary>
    public override bool IncludeInTutorialKarmaOfferPool() => false;

    public override void Begin(WorkingCard card) => card.SetStat(StatType.Hp, ModifierType.Percent, bonusMaxHp);

    public override object[] GetDescriptionArguments() => [Percent(bonusMaxHp)];
}
