public sealed class KarmaNegativeEnemyAttackSpeedEffect : KarmaNegativeStatEffect
{
    public required float attackSpeedBonusPercent;
    public bool includeMoveSpeed;

    public override void Apply(Player player) =>
        ChangeEnemies(attackSpeed: attackSpeedBonusPercent, moveSpeed: includeMoveSpeed ? attackSpeedBonusPercent : 0);

    public override object[] GetDescriptionArguments() => [Percent(attackSpeedBonusPercent)];
}
