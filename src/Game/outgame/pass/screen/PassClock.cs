using Engine;

/// <summary>Writes how long a pass still lasts, and nothing for one that never ends.</summary>
sealed class PassClock(Text text)
{
    DateTimeOffset? _end;
    TimeLeft? _left;
    double _nextLook;

    public void Show(string endDate)
    {
        _end = PassTimes.Read(endDate);
        _left = null;
        text.Object.IsOn = _end is not null;
        Write();
    }

    /// <summary>Counts on, once a second. True only when the pass has ended since the last look.</summary>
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
        if (_end is not { } end)
            return;
        var left = TimeLeft.Until(end.ToUnixTimeMilliseconds());
        if (left == _left)
            return;
        _left = left;
        left.Tell(text);
    }
}
