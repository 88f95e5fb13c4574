public sealed class KarmaNegativeEnemyAttackBoostEffect : KarmaNegativeStatEffect
{
    public required float boostPercent;

    public override void Apply(Player player) => ChangeEnemies(attack: boostPercent);

    public override object[] GetDescriptionArguments() => [Percent(boostPercent)];
}
