/// <summary>A wait that may be long: from then on the wheel turns over all popups, until this is disposed.</summary>
public readonly struct SlowWait : IDisposable
{
    /// <summary>A wait that most answers don't outlast.</summary>
    public const float UsualSeconds = 0.35f;

    readonly LoadingWheel? _wheel;
    readonly int _handle;

    /// <param name="isShown">False when nobody waits for it.</param>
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
