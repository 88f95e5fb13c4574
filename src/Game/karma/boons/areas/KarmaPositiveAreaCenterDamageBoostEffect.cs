public sealed class KarmaPositiveAreaCenterDamageBoostEffect : KarmaPositiveMetaMultiplierEffect
{
    public override bool IsAvailableForPlayerType(PlayerType playerType) => BlessingOffers.StrikesAreas(playerType);

    protected override void Tune(HeroTuning tuning) => tuning.AreaAttackCenterDamageMultiplier *= 1 + bonusFraction;
}
