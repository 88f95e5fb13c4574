/// <summary>
/// Adds its fraction to the defence rate unscaled, unlike the critical chance: 0.05 stays 0.05.
/// </summary>
public sealed class KarmaPositiveDefenceRateBoostEffect : KarmaPositiveStatBoostEffect
{
    public required float bonusDefenceRate;

    public override void Begin(WorkingCard card) =>
        card.SetStat(StatType.DefenceRate, ModifierType.Const, bonusDefenceRate);

    public override object[] GetDescriptionArguments() => [Percent(bonusDefenceRate)];
}
