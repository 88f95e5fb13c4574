/// <summary>
/// Lowers the health of enemies. The field is positive and gets its minus sign only in Begin.
/// </summary>
public sealed class KarmaPositiveEnemyMaxHpReductionEffect : KarmaPositiveEffect
{
    public required float reductionPercent;

    public override bool IncludeInTutorialKarmaOfferPool() => true;

    public override void Begin(WorkingCard card) => card.ChangeEnemies(health: -reductionPercent);

    public override object[] GetDescriptionArguments() => [Percent(reductionPercent)];
}
