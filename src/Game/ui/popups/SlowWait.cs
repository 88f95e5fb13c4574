/// <summary>
/// A wait that may be long. If it isn't disposed within the given time, the wheel is shown over all popups until it is.
/// With 0 it is shown at once.
/// </summary>
public readonly struct SlowWait : IDisposable
{
    /// <summary>Most answers of the server come sooner than this.</summary>
    public const float UsualSeconds = 0.35f;

    readonly LoadingWheel? _wheel;
    readonly int _handle;

    /// <param name="isShown">False when the player doesn't wait for it, so that there is no wheel.</param>
    public SlowWait(float delaySeconds, bool isShown = true)
    {
        _wheel = isShown ? PopupCanvasManager.Instance.loading : null;
        _handle = _wheel?.ShowIfSlow(delaySeconds) ?? 0;
    }

    public void Dispose()
    {
        // The game may have gone on to another scene meanwhile.
        if (_wheel is { IsAlive: true })
            _wheel.Hide(_handle);
    }
}
