using System.Collections;
using Engine;

/// <summary>
/// The loading wheel in front of all popups. It is seen while anybody holds it: by a count, or by a handle that shows it only
/// when the wait is long.
/// </summary>
public partial class PopupCanvasManager
{
    const float ShortestTaskSeconds = 0.5f;

    public Box? loadingPopup;

    readonly Dictionary<int, Routine> _pendingSlowLoadingCoroutines = [];
    readonly HashSet<int> _activeSlowLoadingHandles = [];
    int _nextSlowLoadingHandle = 1, _legacyLoadingCount, _runningTasks;
    (SceneObject? Parent, int Place)? _loadingHome;

    bool IsLoadingHeld => _legacyLoadingCount > 0 || _activeSlowLoadingHandles.Count > 0;

    public void ShowLoading()
    {
        _legacyLoadingCount++;
        RefreshLoading();
    }

    public void HideLoading()
    {
        _legacyLoadingCount = Math.Max(0, _legacyLoadingCount - 1);
        RefreshLoading();
    }

    /// <summary>Gives a handle for <see cref="HideLoading(int)"/>; 0 when there is no wheel.</summary>
    public int ShowLoadingIfSlow(float delaySeconds)
    {
        if (loadingPopup is null) return 0;
        int handle = _nextSlowLoadingHandle++;
        if (delaySeconds > 0) _pendingSlowLoadingCoroutines[handle] = Run(Co_ShowLoadingLater(handle, delaySeconds));
        else
        {
            _activeSlowLoadingHandles.Add(handle);
            RefreshLoading();
        }
        return handle;
    }

    public void HideLoading(int handle)
    {
        bool wasPending = _pendingSlowLoadingCoroutines.Remove(handle, out Routine? timer);
        timer?.Stop();
        if (_activeSlowLoadingHandles.Remove(handle) || wasPending) RefreshLoading();
    }

    /// <summary>Shows the wheel until the task has ended, long enough to be seen as one.</summary>
    public Routine RunLoadingTask(IEnumerator task) => Run(Co_RunLoadingTask(task));

    IEnumerator Co_ShowLoadingLater(int handle, float delaySeconds)
    {
        yield return Wait.RealSeconds(delaySeconds);
        _pendingSlowLoadingCoroutines.Remove(handle);
        _activeSlowLoadingHandles.Add(handle);
        RefreshLoading();
    }

    IEnumerator Co_RunLoadingTask(IEnumerator task)
    {
        _runningTasks++;
        LiftLoading();
        double start = Clock.RealTime;
        try
        {
            yield return task;
            while (!Clock.IsRealOver(start + ShortestTaskSeconds)) yield return null;
        }
        finally
        {
            // A quicker task beside it must not take the wheel away.
            if (--_runningTasks == 0) SinkLoading();
        }
    }

    void ForceHideAllLoadingOverlays()
    {
        foreach (Routine timer in _pendingSlowLoadingCoroutines.Values) timer.Stop();
        _pendingSlowLoadingCoroutines.Clear();
        _activeSlowLoadingHandles.Clear();
        _legacyLoadingCount = 0;
        networkReconnectPopup?.ResetToLoading();
        SinkLoading();
    }

    void RefreshLoading()
    {
        if (IsLoadingHeld || _runningTasks > 0) LiftLoading();
        else
        {
            networkReconnectPopup?.ResetToLoading();
            SinkLoading();
        }
    }

    void LiftLoading()
    {
        if (loadingPopup is not { IsAlive: true, Object: { } overlay }) return;
        _loadingHome ??= (overlay.Parent, overlay.Place);
        // It turns while play waits.
        overlay.UsesRealTime = true;
        if (overlay.Parent != Object) overlay.SetParent(Object);
        overlay.Place = int.MaxValue;
        overlay.IsOn = true;
    }

    void SinkLoading()
    {
        if (loadingPopup is not { IsAlive: true, Object: { } overlay }) return;
        overlay.IsOn = false;
        if (_loadingHome is not { } home || IsLoadingHeld) return;
        _loadingHome = null;
        if (home.Parent is { IsAlive: true } parent) overlay.SetParent(parent, home.Place);
    }
}
