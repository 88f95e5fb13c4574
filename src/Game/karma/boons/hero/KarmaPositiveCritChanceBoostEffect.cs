public sealed class KarmaPositiveCritChanceBoostEffect : KarmaPositiveStatBoostEffect
{
    public required float bonusCriticalChance;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.CriticalRate, bonusCriticalChance * 100, ModifierType.Const);

    public override object[] GetDescriptionArguments() => [Percent(bonusCriticalChance)];
}
