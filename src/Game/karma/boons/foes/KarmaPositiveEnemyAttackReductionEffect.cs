public sealed class KarmaPositiveEnemyAttackReductionEffect : KarmaPositiveEffect
{
    public float reductionPercent = 0.1f;

    public override bool IncludeInTutorialKarmaOfferPool() => true;

    public override void Apply(Player player) => ChangeEnemies(attack: -reductionPercent);

    public override object[] GetDescriptionArguments() => [Percent(reductionPercent)];
}
