/// <summary>Enemies strike and walk more slowly.</summary>
public sealed class KarmaPositiveEnemyAttackSpeedReductionEffect : KarmaPositiveEffect
{
    public required float reductionPercent;

    public override bool IncludeInTutorialKarmaOfferPool() => true;

    /// <summary>
    /// Both speeds drop by the same part, though the description shows it once: 0.2 is passed as
    /// -0.2 for each.
    /// </summary>
    public override void Begin(WorkingCard card) =>
        card.ChangeEnemies(attackSpeed: -reductionPercent, moveSpeed: -reductionPercent);

    public override object[] GetDescriptionArguments() => [Percent(reductionPercent)];
}
