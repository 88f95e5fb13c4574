/// <summary>A spine that is only hurt by normal attacks. Each hit takes 1 health, however strong it is.</summary>
public sealed class EnemyMagraSpine : Enemy
{
    /// <summary>The same on every floor, so that it always takes the same number of hits.</summary>
    public override double BaseMaxHp64 => data.maxHp;

    protected override bool UseKarmaMaxHpScaling => false;

    public override float GetIncomingDamageMultiplier(DamageInfo info) =>
        info.DamageAmount < 1 ? 0 : 1f / info.DamageAmount;

    protected override void Enabled()
    {
        base.Enabled();
        HealthSystem.OnBeforeDamageTaken += Refuse;
    }

    protected override void Disabled()
    {
        HealthSystem.OnBeforeDamageTaken -= Refuse;
        base.Disabled();
    }

    static bool Refuse(DamageInfo info) => info.AttackData is not { isNormalAttack: true };
}
