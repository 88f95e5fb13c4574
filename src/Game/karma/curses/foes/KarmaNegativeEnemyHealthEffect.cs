public sealed class KarmaNegativeEnemyHealthEffect : KarmaNegativeStatEffect
{
    public required float healthBonusPercent;

    public override void Apply(Player player) => ChangeEnemies(health: healthBonusPercent);

    public override object[] GetDescriptionArguments() => [Percent(healthBonusPercent)];
}
