public sealed class KarmaNegativeEnemyHealthEffect : KarmaNegativeStatEffect
{
    public float healthBonusPercent = 0.1f;

    public override void Apply(Player player) => ChangeEnemies(health: healthBonusPercent);

    public override object[] GetDescriptionArguments() => [Percent(healthBonusPercent)];
}
