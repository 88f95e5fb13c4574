public sealed class KarmaPositiveCritChanceBoostEffect : KarmaPositiveStatBoostEffect
{
    public required float bonusCriticalChance;

    /// <summary>
    /// The stat counts in percentage points and the field is a fraction, so 0.05 is added as 5.
    /// </summary>
    public override void Begin(WorkingCard card) =>
        card.SetStat(StatType.CriticalRate, ModifierType.Const, bonusCriticalChance * 100);

    public override object[] GetDescriptionArguments() => [Percent(bonusCriticalChance)];
}
