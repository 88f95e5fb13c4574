public sealed class KarmaPositiveMaxHpBoostEffect : KarmaPositiveStatBoostEffect
{
    public required float bonusMaxHp;

    /// <summary>In the tutorial every card costs health.</summary>
    public override bool IncludeInTutorialKarmaOfferPool() => false;

    public override void Apply(Player player) =>
        ApplyStatModifier(player, StatType.Hp, bonusMaxHp, ModifierType.Percent);

    public override object[] GetDescriptionArguments() => [Percent(bonusMaxHp)];
}
