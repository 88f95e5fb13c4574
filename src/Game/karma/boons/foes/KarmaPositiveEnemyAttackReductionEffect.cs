/// <summary>
/// Weakens the attack of enemies. The reduction is held as a positive number and negated here: 0.1
/// becomes -0.1.
/// </summary>
public sealed class KarmaPositiveEnemyAttackReductionEffect : KarmaPositiveEffect
{
    public required float reductionPercent;

    public override bool IncludeInTutorialKarmaOfferPool() => true;

    public override void Begin(WorkingCard card) => card.ChangeEnemies(attack: -reductionPercent);

    public override object[] GetDescriptionArguments() => [Percent(reductionPercent)];
}
