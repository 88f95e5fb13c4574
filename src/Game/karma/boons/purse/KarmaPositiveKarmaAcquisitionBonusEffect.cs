/// <summary>
/// Changes no stat or tuning itself, and only reports its fraction when asked.
/// </summary>
public sealed class KarmaPositiveKarmaAcquisitionBonusEffect : KarmaPositiveEffect
{
    public required float bonusFraction;

    public override float GetKarmaAcquisitionBonusFraction() => bonusFraction;

    public override object[] GetDescriptionArguments() => [Percent(bonusFraction)];
}
