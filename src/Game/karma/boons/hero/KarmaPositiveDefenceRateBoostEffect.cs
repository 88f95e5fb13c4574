public sealed class KarmaPositiveDefenceRateBoostEffect : KarmaPositiveStatBoostEffect
{
    public float bonusDefenceRate = 0.1f;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.DefenceRate, bonusDefenceRate, ModifierType.Const);

    public override object[] GetDescriptionArguments() => [Percent(bonusDefenceRate)];
}
