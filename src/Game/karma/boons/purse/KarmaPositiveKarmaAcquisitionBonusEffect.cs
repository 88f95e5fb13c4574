public sealed class KarmaPositiveKarmaAcquisitionBonusEffect : KarmaPositiveEffect
{
    public float bonusFraction = 0.1f;

    public override float GetKarmaAcquisitionBonusFraction() => bonusFraction;

    public override object[] GetDescriptionArguments() => [Percent(bonusFraction)];
}
