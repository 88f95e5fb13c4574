/// <summary>
/// What an enemy does for a while, and what leads to the next state. One file holds all states of one way to fight.
/// </summary>
[Folder("enemies/minds", Many = true)]
public sealed class StateSO : ContentRecord
{
    /// <summary>They run in this order.</summary>
    public ActionSO[] actions = [];

    /// <summary>The first one that leads to another state counts.</summary>
    public StateTransition[] transitions = [];

    public void EnterState(StateMachine machine)
    {
        foreach (ActionSO action in actions)
            action.EnterAction(machine);
    }

    public void UpdateState(StateMachine machine)
    {
        foreach (ActionSO action in actions)
            action.Act(machine);
    }

    public void ExitState(StateMachine machine)
    {
        foreach (ActionSO action in actions)
            action.ExitAction(machine);
    }

    public void CheckTransitions(StateMachine machine)
    {
        foreach (StateTransition way in transitions)
        {
            machine.TransitionToState(way.Evaluate(machine) ? way.trueState : way.falseState);
            if (machine.currentState != this)
                return;
        }
    }
}

/// <summary>Leads from one state to another. The enemy stays where it is if the answer names no state.</summary>
public sealed class StateTransition
{
    public Operator logicalOperator;
    public DecisionEntry[] decisions = [];
    public StateSO? trueState,
        falseState;

    public bool Evaluate(StateMachine machine) => DecisionEntry.Evaluate(decisions, logicalOperator, machine);
}
