/// <summary>The box of a lesson, which waits until it is broken.</summary>
public sealed class BoxTutoBreak : Pot
{
    const string SignalKey = "BoxTutoBreak";

    public override void BreakObstacle()
    {
        if (isBeingDestroyed)
            return;
        base.BreakObstacle();
        TutorialManager.Instance.NotifyTutorialSignal(SignalKey);
    }
}
