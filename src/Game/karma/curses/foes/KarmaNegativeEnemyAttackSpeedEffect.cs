public sealed class KarmaNegativeEnemyAttackSpeedEffect : KarmaNegativeStatEffect
{
    public float attackSpeedBonusPercent = 0.1f;
    public bool includeMoveSpeed;

    public override void Apply(Player player) =>
        ChangeEnemies(attackSpeed: attackSpeedBonusPercent, moveSpeed: includeMoveSpeed ? attackSpeedBonusPercent : 0);

    public override object[] GetDescriptionArguments() => [Percent(attackSpeedBonusPercent)];
}
