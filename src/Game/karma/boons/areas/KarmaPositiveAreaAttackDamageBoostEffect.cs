public sealed class KarmaPositiveAreaAttackDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    public override bool IsAvailableForPlayerType(PlayerType playerType) => BlessingOffers.StrikesAreas(playerType);

    protected override void Tune(HeroTuning tuning) => tuning.AreaAttackDamageMultiplier += bonusFraction;
}
