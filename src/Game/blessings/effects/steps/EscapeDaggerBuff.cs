/// <summary>
/// Begin passes the attack to AddDamage once, then has OnStep request that same attack at each
/// step, without a roll or a choice by grade.
/// </summary>
public sealed class EscapeDaggerBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveEscapeDaggerEffect(player, instance, attackData);
}

/// <summary>Each step throws a dagger back at pursuers.</summary>
public sealed class ActiveEscapeDaggerEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    protected override void Begin()
    {
        AddDamage(attackData);
        OnStep(() => Hero.AttackSystem.RequestEventAttack(attackData));
    }

    /// <summary>
    /// Empty because the effect keeps no value taken from the blessing.
    /// </summary>
    protected override void RecalculateStats() { }
}
