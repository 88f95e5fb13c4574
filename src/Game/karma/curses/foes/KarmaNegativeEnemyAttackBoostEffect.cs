/// <summary>
/// Hands one fraction to the card as the enemies' attack change and to the description as a
/// percentage.
/// </summary>
public sealed class KarmaNegativeEnemyAttackBoostEffect : KarmaNegativeStatEffect
{
    public required float boostPercent;

    public override void Begin(WorkingCard card) => card.ChangeEnemies(attack: boostPercent);

    public override object[] GetDescriptionArguments() => [Percent(boostPercent)];
}
