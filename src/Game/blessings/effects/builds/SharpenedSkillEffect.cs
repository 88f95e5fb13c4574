/// <summary>
/// Base class for effects that improve critical hits while the skill is held, and pass that bonus on to the skill when
/// it is let go.
/// </summary>
public abstract class SharpenedSkillEffect<T>(
    Player player,
    BlessInstance instance,
    T buff,
    StatType stat,
    BonusType bonus,
    float bonusPerStack
) : HeldSkillEffect<T>(player, instance, buff), IReleaseSkillBlessingEffect
    where T : ReleasedBuff
{
    float Bonus => bonusPerStack * Math.Min(Stacks.Count, MostStacks);

    public void ApplyReleaseSkillAttackBonus(AttackData attackData)
    {
        if (Bonus <= 0)
            return;
        Hero.AttackSystem.GetAttackInstance(attackData)?.AddOneTimeModifier(new(this, bonus, Bonus));
        Stacks.Clear();
        Apply();
        TellRelease(Buff.released);
    }

    protected override void Apply() => SetStat(stat, ModifierType.Const, Bonus);
}
