using Engine;

/// <summary>Tells the canvas that the pictures of the opening have ended.</summary>
public sealed class FirstRunOpeningAnimationRelay : Component
{
    public void NotifyOpeningAnimationComplete() =>
        TransitionCanvasManager.Instance.OnFirstRunOpeningAnimationComplete();
}
