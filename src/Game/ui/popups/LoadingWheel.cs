using System.Collections;
using Engine;

/// <summary>
/// The wheel in front of all popups. <see cref="SlowWait"/> shows it while something waits, and
/// <see cref="ShowDuring"/> while a routine runs. It is seen while any of them needs it, but the end of the last
/// routine hides it in any case.
/// </summary>
public sealed class LoadingWheel : Component
{
    const float ShortestTaskSeconds = 0.5f;

    public required Box loadingPopup;
    public required NetworkReconnectPopup networkReconnectPopup;

    readonly Dictionary<int, Routine> _waiting = [];
    readonly HashSet<int> _held = [];
    int _nextHandle = 1,
        _tasks;
    int? _home;

    /// <summary>Gives a handle for <see cref="Hide"/>.</summary>
    public int ShowIfSlow(float delaySeconds)
    {
        int handle = _nextHandle++;
        if (delaySeconds > 0)
            _waiting[handle] = Run(Co_ShowLater(handle, delaySeconds));
        else
        {
            _held.Add(handle);
            Refresh();
        }
        return handle;
    }

    public void Hide(int handle)
    {
        bool wasWaiting = _waiting.Remove(handle, out Routine? timer);
        timer?.Stop();
        if (_held.Remove(handle) || wasWaiting)
            Refresh();
    }

    /// <summary>Shows the wheel until the task has ended, but long enough not to flicker.</summary>
    public Routine ShowDuring(IEnumerator task) => Run(Co_ShowDuring(task));

    /// <summary>Hides the wheel, even if something still needs it.</summary>
    public void HideForAll()
    {
        foreach (Routine timer in _waiting.Values)
            timer.Stop();
        _waiting.Clear();
        _held.Clear();
        Sink();
    }

    protected override void Created()
    {
        // The wheel also turns while the game is paused.
        loadingPopup.Object.UsesRealTime = true;
    }

    IEnumerator Co_ShowLater(int handle, float delaySeconds)
    {
        yield return Wait.RealSeconds(delaySeconds);
        _waiting.Remove(handle);
        _held.Add(handle);
        Refresh();
    }

    IEnumerator Co_ShowDuring(IEnumerator task)
    {
        _tasks++;
        Lift();
        double start = Clock.RealTime;
        try
        {
            yield return task;
            while (!Clock.IsRealOver(start + ShortestTaskSeconds))
                yield return null;
        }
        finally
        {
            _tasks--;
            // Another task that is still running needs the wheel.
            if (_tasks == 0)
                Sink();
        }
    }

    void Refresh()
    {
        if (_held.Count > 0 || _tasks > 0)
            Lift();
        else
        {
            networkReconnectPopup.ResetToLoading();
            Sink();
        }
    }

    void Lift()
    {
        _home ??= Object.Place;
        Object.Place = int.MaxValue;
        loadingPopup.Object.IsOn = true;
    }

    void Sink()
    {
        loadingPopup.Object.IsOn = false;
        if (_home is not { } home)
            return;
        _home = null;
        Object.Place = home;
    }
}
