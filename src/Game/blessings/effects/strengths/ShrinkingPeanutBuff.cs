public sealed class ShrinkingPeanutBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveShrinkingPeanutEffect(player, instance);
}

/// <summary>The hero is smaller, and quicker.</summary>
public sealed class ActiveShrinkingPeanutEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    /// <summary>The hero's present size, as a fraction of the usual one.</summary>
    float _size = 1;

    protected override void Begin() =>
        AtEnd(() =>
        {
            Resize(1);
            Hero.ConditionHandler.RemoveEffectsByOwner(Instance);
        });

    protected override void RecalculateStats()
    {
        Hero.ConditionHandler.RemoveEffectsByOwner(Instance);
        Hero.ConditionHandler.AddEffect(
            ConditionOf(BlessTag.Power),
            Hero,
            Instance,
            Instance.GetGradeForTag(BlessTag.Power)
        );
        Resize(1 - ValueOf(BlessTag.Scale) / 100);
    }

    /// <summary>Multiplies the scale instead of setting it, since its sign says which way the hero looks.</summary>
    void Resize(float size)
    {
        Hero.ChildTransform.LocalScale *= size / _size;
        _size = size;
    }
}
