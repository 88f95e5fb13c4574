public sealed class KarmaPositiveCritChanceBoostEffect : KarmaPositiveStatBoostEffect
{
    public float bonusCriticalChance = 0.1f;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.CriticalRate, bonusCriticalChance * 100, ModifierType.Const);

    public override object[] GetDescriptionArguments() => [Percent(bonusCriticalChance)];
}
