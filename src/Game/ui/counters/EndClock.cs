using Engine;

/// <summary>Writes how long something still lasts, and counts on until it has ended.</summary>
/// <param name="hasSign">Whether the picture of a clock stands before the time.</param>
public sealed class EndClock(Text text, bool hasSign = false)
{
    long _endMs;
    TimeLeft? _left;
    double _nextLook;

    /// <param name="endMs">When it ends, in milliseconds since 1970. Null hides the text.</param>
    public void Show(long? endMs)
    {
        text.Object.IsOn = endMs is not null;
        // It may have come since the last look, and then that still has to tell of it.
        if (_left is not null && endMs == _endMs)
            return;
        Stop();
        if (endMs is not { } end)
            return;
        _endMs = end;
        Write();
    }

    /// <summary>Stops counting, and leaves the text to whatever else is written there.</summary>
    public void Stop() => _left = null;

    /// <summary>To be called in each step; writes once a second. True only once, when the end has come.</summary>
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
        if (!hasSign)
            left.Tell(text);
        else if (left.IsOver)
            text.WriteBy(static () => Game.Of<Texts>().Format("time.clock", Game.Of<Texts>().Get("UI_Ended_Name")));
        else
            text.Show("time.clock", left);
    }
}
