/// <summary>
/// Raises the enemies' attack speed through the card, and their move speed by the same fraction if
/// includeMoveSpeed is set; otherwise that change is 0.
/// </summary>
public sealed class KarmaNegativeEnemyAttackSpeedEffect : KarmaNegativeStatEffect
{
    public required float attackSpeedBonusPercent;
    public bool includeMoveSpeed;

    public override void Begin(WorkingCard card) =>
        card.ChangeEnemies(
            attackSpeed: attackSpeedBonusPercent,
            moveSpeed: includeMoveSpeed ? attackSpeedBonusPercent : 0
        );

    public override object[] GetDescriptionArguments() => [Percent(attackSpeedBonusPercent)];
}
