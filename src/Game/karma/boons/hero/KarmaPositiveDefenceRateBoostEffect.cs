public sealed class KarmaPositiveDefenceRateBoostEffect : KarmaPositiveStatBoostEffect
{
    public required float bonusDefenceRate;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.DefenceRate, bonusDefenceRate, ModifierType.Const);

    public override object[] GetDescriptionArguments() => [Percent(bonusDefenceRate)];
}
