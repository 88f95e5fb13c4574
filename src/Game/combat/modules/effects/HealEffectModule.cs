/// <summary>Heals those of the targets who are on the caster's side.</summary>
public sealed class HealEffectModule : BaseEffectModule
{
    public bool fullHeal = true;

    /// <summary>In hit points, unless it heals all.</summary>
    public int healAmount;

    public override void Execute(EffectContext context)
    {
        if (
            context.targetingData?.FindTargets(
                new(context.CasterObject, context.TargetObject ?? context.CasterObject, context.inComingDirection)
            )
            is not { } found
        )
            return;
        Faction side = context.Caster?.HealthSystem.Faction ?? Faction.Neutral;
        for (int i = 0; i < found.Targets?.Count; i++)
            Heal(found.Targets[i], side);
        for (int i = 0; i < found.Positions?.Count; i++)
            Heal(GridRepository.Instance.GetGridAt(found.Positions[i])?.GridEntity, side);
    }

    void Heal(GridEntity? entity, Faction side)
    {
        if (entity is not Character { HealthSystem: { IsHittable: true } health } || health.Faction != side)
            return;
        int amount = fullHeal ? health.MaxHp - health.CurrentHp : healAmount;
        if (amount > 0)
            health.Heal(amount);
    }
}
