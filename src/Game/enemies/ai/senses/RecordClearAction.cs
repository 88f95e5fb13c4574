/// <summary>Forgets what the last look around has shown, but not whom it was after.</summary>
public sealed class RecordClearAction : ActionSO
{
    public override void EnterAction(StateMachine machine) => machine.blackBoard.ReFreshBlackBoard(clearMemory: false);
}
