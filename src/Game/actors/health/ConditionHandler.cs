using Engine;

/// <summary>What a character suffers from or is helped by for a while.</summary>
public partial class ConditionHandler : Component
{
    /// <summary>Who, what, at which grade, and by what.</summary>
    public event Action<Character, ConditionData, int, object?>? OnStatusEffectApplied;

    public void AddEffect(ConditionData? data, Character? ownerCharacter, object? ownerInstance, int grade) { }
    public void AddEffect(StatusType status, int grade, Character? ownerCharacter, object? ownerInstance) { }
    public void AddEffectUntilRemoved(StatusType status, int grade, Character? ownerCharacter, object? ownerInstance) { }

    public void RemoveEffectsByOwner(object? owner) { }
    public void ReleaseAllConditions() { }
    public void ClearAllBlessOwnedEffects() { }
    public void RefreshBlessingStatGrades(BlessInstance instance) { }

    public bool HasStatus(StatusType status) => false;
    public bool HasActiveCondition(StatusType status) => false;
    public bool HasAnyStatus() => false;

    /// <summary>The condition of that caster whose ticks deal that attack.</summary>
    public bool TryFindTickAttackCondition(Character? caster, AttackData? tickAttack, out ConditionData? data, out int grade)
    {
        (data, grade) = (null, 0);
        return false;
    }

    protected void TellApplied(ConditionData data, int grade, object? sourceInstance)
    {
        if (Object.Get<Character>() is { } target) OnStatusEffectApplied?.Invoke(target, data, grade, sourceInstance);
    }
}
