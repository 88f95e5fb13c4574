/// <summary>Clears what the enemy saw and decided last, but not whom it is after.</summary>
public sealed class RecordClearAction : ActionSO
{
    public override void EnterAction(StateMachine machine) => machine.blackBoard.ReFreshBlackBoard(clearMemory: false);
}
