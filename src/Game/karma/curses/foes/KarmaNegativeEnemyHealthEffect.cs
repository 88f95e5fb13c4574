/// <summary>
/// Hands one fraction to the card as the enemies' health change and to the description as a
/// percentage.
/// </summary>
public sealed class KarmaNegativeEnemyHealthEffect : KarmaNegativeStatEffect
{
    public required float healthBonusPercent;

    public override void Begin(WorkingCard card) => card.ChangeEnemies(health: healthBonusPercent);

    public override object[] GetDescriptionArguments() => [Percent(healthBonusPercent)];
}
