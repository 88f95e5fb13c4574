/// <summary>How conditions end.</summary>
public partial class ConditionHandler
{
    /// <summary>Also takes away everything else that this owner has added to the stats.</summary>
    public void RemoveEffectsByOwner(object? owner)
    {
        if (owner is null)
            return;
        Remove(condition => IsSame(condition.Owner, owner));
        Stats.RemoveAllModifiersFromSource(owner);
        ReactToStatuses();
    }

    /// <summary>At the end of a life, and at the start of the next one.</summary>
    public void ReleaseAllConditions()
    {
        if (_active.Count == 0)
            return;
        Remove(_ => true);
        ReactToStatuses();
        Stats.SetDirty();
    }

    /// <summary>All that would hurt it again and again.</summary>
    public void EndSuffering()
    {
        Remove(static condition =>
            condition.Data.statusTypeToApply
                is StatusType.Burn
                    or StatusType.Shock
                    or StatusType.Bleed
                    or StatusType.Poison
        );
        ReactToStatuses();
    }

    public void ClearAllBlessOwnedEffects()
    {
        Remove(condition => condition.Owner is BlessInstance);
        Stats.RemoveAllRunModifiersFromBlessInstances();
        ReactToStatuses();
    }

    /// <summary>The stat changes of a blessing follow its grades.</summary>
    public void RefreshBlessingStatGrades(BlessInstance instance)
    {
        foreach (ActiveCondition condition in _active.ToArray())
        {
            if (condition.Owner != instance || condition.Data.behaviorType != EffectBehaviorType.ModifyStat)
                continue;
            RemoveModifier(condition);
            condition.RefreshStatGrade(instance.GetGradeForTag(condition.Data.possibleTag));
            AddModifier(condition);
        }
    }

    void Remove(Predicate<ActiveCondition> unwanted)
    {
        foreach (ActiveCondition condition in _active.FindAll(unwanted))
        {
            _active.Remove(condition);
            RemoveModifier(condition);
            HideIfLast(condition.Data);
        }
    }

    /// <summary>Its look stays as long as any other condition of the status shows it.</summary>
    void HideIfLast(ConditionData data)
    {
        foreach (ActiveCondition other in _active)
            if (other.Data.isLoopVfx && other.Data.statusTypeToApply == data.statusTypeToApply)
                return;
        Looks.Hide(data.statusTypeToApply);
    }

    void Expire(ActiveCondition condition)
    {
        TellRemoved(condition.Data, condition.Grade, condition.OwnerCharacter, condition.Owner);
        // Whoever was told may have removed it already.
        Remove(known => known == condition);
    }
}
