/// <summary>Heals the targets that are on the caster's side.</summary>
public sealed class HealEffectModule : BaseEffectModule
{
    public bool fullHeal = true;

    /// <summary>In hit points. Only counts without <see cref="fullHeal"/>.</summary>
    public int healAmount;

    /// <summary>Added to that, as a part of the target's maximum health.</summary>
    public float healPart;

    public override void Execute(EffectContext context)
    {
        // End effects may have no target. They then look for allies around the caster.
        EffectContext aimed = context with { TargetObject = context.TargetObject ?? context.CasterObject };
        if (aimed.FindTargets() is not { } found)
            return;
        Faction side = context.Caster?.HealthSystem.Faction ?? Faction.Neutral;
        for (int i = 0; i < found.Targets?.Count; i++)
            Heal(found.Targets[i], side);
        for (int i = 0; i < found.Positions?.Count; i++)
            Heal(GridRepository.Instance.GetGridAt(found.Positions[i])?.GridEntity, side);
    }

    void Heal(GridEntity? entity, Faction side)
    {
        if (entity is not Character { HealthSystem: { IsHittable: true } health } character || health.Faction != side)
            return;
        int amount = fullHeal ? health.MaxHp - health.CurrentHp : healAmount + (int)(healPart * health.MaxHp);
        if (amount > 0)
            ConsumableItem.Heal(character, amount);
    }
}
