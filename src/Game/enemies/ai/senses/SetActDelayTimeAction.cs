/// <summary>Hesitates for a moment, unless it is waiting already.</summary>
public sealed class SetActDelayTimeAction : ActionSO
{
    public override void EnterAction(StateMachine machine)
    {
        if (machine.TimerOf(ActionTimer.WaitDelay) <= 0)
            machine.SetWaitTimer(machine.aiStats.actDelayTime);
    }
}
