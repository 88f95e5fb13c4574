/// <summary>
/// Raises a stat of critical hits while the skill is held, and hands that on to the skill when it is let go.
/// </summary>
public abstract class SharpenedSkillEffect<T>(
    Player player,
    BlessInstance instance,
    T buff,
    StatType stat,
    BonusType bonus,
    float bonusPerStack
) : HeldSkillEffect<T>(player, instance, buff), IReleaseSkillBlessingEffect
    where T : GatheringBuff
{
    float Bonus => bonusPerStack * Math.Min(Stacks.Count, MostStacks);

    public void ApplyReleaseSkillAttackBonus(AttackData attackData)
    {
        if (Bonus <= 0)
            return;
        Hero.AttackSystem.GetAttackInstance(attackData)?.AddOneTimeModifier(new(this, bonus, Bonus));
        Stacks.Clear();
        Apply();
        TellRelease();
    }

    protected override void Apply() => SetStat(stat, ModifierType.Const, Bonus);
}
