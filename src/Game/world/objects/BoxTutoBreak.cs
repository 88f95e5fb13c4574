/// <summary>A box in a lesson. The lesson waits until it is broken.</summary>
public sealed class BoxTutoBreak : Pot
{
    const string SignalKey = nameof(LessonSignal.BoxTutoBreak);

    public override void BreakObstacle()
    {
        if (isBeingDestroyed)
            return;
        base.BreakObstacle();
        TutorialManager.Instance.NotifyTutorialSignal(SignalKey);
    }
}
