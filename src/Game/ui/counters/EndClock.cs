using Engine;

/// <summary>Writes how long something still lasts, and counts on until it has ended.</summary>
public sealed class EndClock(Text text)
{
    long _endMs;
    TimeLeft? _left;
    double _nextLook;

    /// <param name="endMs">When it ends, in milliseconds since 1970. Null hides the text.</param>
    public void Show(long? endMs)
    {
        Stop();
        text.Object.IsOn = endMs is not null;
        if (endMs is not { } end)
            return;
        _endMs = end;
        Write();
    }

    /// <summary>Leaves the text as it is, since something else stands there from now on.</summary>
    public void Stop() => _left = null;

    /// <summary>Counts on, once a second. True only when the end has come since the last look.</summary>
    public bool Look(Clock clock)
    {
        if (_left is not { IsOver: false } || !clock.IsRealOver(_nextLook))
            return false;
        _nextLook = clock.RealTime + 1;
        Write();
        return _left is { IsOver: true };
    }

    void Write()
    {
        var left = TimeLeft.Until(_endMs);
        if (left == _left)
            return;
        _left = left;
        left.Tell(text);
    }
}
