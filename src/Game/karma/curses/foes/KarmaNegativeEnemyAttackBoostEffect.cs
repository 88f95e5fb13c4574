public sealed class KarmaNegativeEnemyAttackBoostEffect : KarmaNegativeStatEffect
{
    public float boostPercent = 0.1f;

    public override void Apply(Player player) => ChangeEnemies(attack: boostPercent);

    public override object[] GetDescriptionArguments() => [Percent(boostPercent)];
}
