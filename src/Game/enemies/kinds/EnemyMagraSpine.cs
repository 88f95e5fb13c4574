/// <summary>A spine that only normal attacks hurt, each as much as any other.</summary>
public sealed class EnemyMagraSpine : Enemy
{
    /// <summary>The spine takes as many blows on every floor.</summary>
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
