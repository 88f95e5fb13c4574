/*
 * Generates the attack for the blessing's grade, with a sound at the hero's cell, whenever the
 * base class finds that an interval has passed with the skill held.
 */
using Audio.SFX;

public sealed class JavelinBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveJavelinEffect(player, instance, attacksByGrade);
}

/// <summary>While the hero holds his skill, javelins fly.</summary>
public sealed class ActiveJavelinEffect(Player player, BlessInstance instance, AttacksByGrade attacksByGrade)
    : HeldSkillAttack(player, instance)
{
    protected override void Attack()
    {
        // Looked up at each attack, so a new grade counts from the next one.
        Hero.AttackSystem.GenerateAttack(attacksByGrade.For(Instance), Hero);
        Sfx.PlayAt(SfxId.Blessing_Javelin, CellPlace);
        FlashIcon();
    }
}
