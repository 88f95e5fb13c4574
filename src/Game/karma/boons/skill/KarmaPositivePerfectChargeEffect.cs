/// <summary>The skill strikes harder when the player lets go just as a stage of its charge is full.</summary>
public sealed class KarmaPositivePerfectChargeEffect : KarmaPositiveEffect
{
    public required float perfectChargeWindow,
        perfectChargeDamageBonus;

    public override bool IsAvailableForPlayerType(PlayerType playerType) => HeroRecords.ChargesSkill(playerType);

    public override void Apply(Player player)
    {
        player.AttributeSystem.PerfectChargeWindowSeconds = perfectChargeWindow;
        player.AttributeSystem.PerfectChargeDamageBonus = perfectChargeDamageBonus;
    }

    public override void CleanUp(Player player)
    {
        AttributeSystem stats = player.AttributeSystem;
        stats.PerfectChargeWindowSeconds = TakeBack(stats.PerfectChargeWindowSeconds, perfectChargeWindow);
        stats.PerfectChargeDamageBonus = TakeBack(stats.PerfectChargeDamageBonus, perfectChargeDamageBonus);
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() =>
        [(int)MathF.Round(perfectChargeWindow * 1000), Percent(perfectChargeDamageBonus)];
}
