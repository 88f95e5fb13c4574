/// <summary>Enemies strike and walk more slowly.</summary>
public sealed class KarmaPositiveEnemyAttackSpeedReductionEffect : KarmaPositiveEffect
{
    public required float reductionPercent;

    public override bool IncludeInTutorialKarmaOfferPool() => true;

    public override void Apply(Player player) =>
        ChangeEnemies(attackSpeed: -reductionPercent, moveSpeed: -reductionPercent);

    public override object[] GetDescriptionArguments() => [Percent(reductionPercent)];
}
