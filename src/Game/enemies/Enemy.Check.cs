using Engine;

/// <summary>
/// What an enemy's mind must know. Otherwise the enemy would strike from wherever it stands, and never leap, dash or
/// vanish as its attack wants.
/// </summary>
public partial class Enemy
{
    public override void Check(Template template, ContentCheck check)
    {
        base.Check(template, check);
        if (template.Get<StateMachine>()?.initialState is not { } mind)
            return;
        HashSet<AIMovementType> known = [AIMovementType.None];
        Learn(mind, known, []);
        foreach (AttackData attack in attacks)
            if (!attack.excludeFromPossibleAttack && !known.Contains(attack.movementType))
                check.Mistake(
                    $"{attack}: its movementType is {attack.movementType}, which the mind \"{mind}\" never uses",
                    GetType().Name // Its tag, which names the attacks.
                );
    }

    /// <summary>Finds all movements for which that state or a later one asks.</summary>
    static void Learn(StateSO? state, HashSet<AIMovementType> known, HashSet<StateSO> seen)
    {
        if (state is null || !seen.Add(state))
            return;
        foreach (StateTransition way in state.transitions)
        {
            foreach (DecisionEntry entry in way.decisions)
                if (entry.decision is CheckMovementTypeDecision asked)
                    known.Add(asked.requiredType);
            Learn(way.trueState, known, seen);
            Learn(way.falseState, known, seen);
        }
    }
}
