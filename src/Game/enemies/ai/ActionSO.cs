/// <summary>
/// Something that an enemy does in a state. Shared by all enemies: what belongs to one of them is kept by its
/// blackboard.
/// </summary>
public abstract class ActionSO : ContentRecord
{
    /// <summary>Called once, when the state of the action is entered.</summary>
    public abstract void EnterAction(StateMachine machine);

    /// <summary>In every step in which the enemy thinks.</summary>
    public virtual void Act(StateMachine machine) { }

    public virtual void ExitAction(StateMachine machine) { }
}
