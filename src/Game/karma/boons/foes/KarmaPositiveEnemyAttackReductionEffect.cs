public sealed class KarmaPositiveEnemyAttackReductionEffect : KarmaPositiveEffect
{
    public required float reductionPercent;

    public override bool IncludeInTutorialKarmaOfferPool() => true;

    public override void Apply(Player player) => ChangeEnemies(attack: -reductionPercent);

    public override object[] GetDescriptionArguments() => [Percent(reductionPercent)];
}
