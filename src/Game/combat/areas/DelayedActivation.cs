using Engine;

/// <summary>Arms an area some time after its warning has appeared.</summary>
public sealed class DelayedActivation : Component
{
    Routine? _wait;

    public void Setup(float delay, Action onActivate)
    {
        Cancel();
        _wait = After(delay, onActivate);
    }

    public void Cancel()
    {
        _wait?.Stop();
        _wait = null;
    }
}
