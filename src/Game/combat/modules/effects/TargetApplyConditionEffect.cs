/// <summary>Gives a condition to the target, or to those that the effect chooses itself.</summary>
public sealed class TargetApplyConditionEffect : BaseEffectModule
{
    public StatusType statusType;
    public int grade;

    /// <summary>Leaves targets alone that already have the status. Otherwise it may start again.</summary>
    public bool skipIfTargetAlreadyHasStatus;

    public override void Execute(EffectContext context)
    {
        if (statusType == StatusType.None)
            return;
        if (context.targetingData is null)
        {
            Apply(context.TargetObject?.Get<Character>(), context.Caster);
            return;
        }
        TargetingResult? found = context.FindTargets();
        for (int i = 0; i < found?.Targets?.Count; i++)
            Apply(found.Targets[i] as Character, context.Caster);
    }

    void Apply(Character? target, Character? caster)
    {
        if (
            target is not { IsAlive: true, ConditionHandler: var conditions }
            || skipIfTargetAlreadyHasStatus && conditions.HasActiveCondition(statusType)
        )
            return;
        conditions.AddEffect(statusType, grade, caster, this);
    }
}
