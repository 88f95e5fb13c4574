/// <summary>
/// Something that an enemy does in a state. All enemies share it, so what it needs to remember about one of them is
/// stored in that enemy's blackboard.
/// </summary>
public abstract class ActionSO : ContentRecord
{
    /// <summary>Called once, when the state of the action is entered.</summary>
    public abstract void EnterAction(StateMachine machine);

    /// <summary>Called in every step in which the enemy thinks.</summary>
    public virtual void Act(StateMachine machine) { }

    public virtual void ExitAction(StateMachine machine) { }
}
