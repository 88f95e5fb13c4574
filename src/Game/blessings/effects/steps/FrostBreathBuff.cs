/// <summary>
/// Generates one attack, the same for all grades, each time the base class finds that an interval
/// has passed with the skill held; the timing and its restart are done there.
/// </summary>
public sealed class FrostBreathBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveFrostBreathEffect(player, instance, attackData);
}

/// <summary>While the hero holds his skill, he breathes frost.</summary>
public sealed class ActiveFrostBreathEffect(Player player, BlessInstance instance, AttackData attackData)
    : HeldSkillAttack(player, instance)
{
    protected override void Attack()
    {
        Hero.AttackSystem.GenerateAttack(attackData, Hero);
        FlashIcon();
    }
}
