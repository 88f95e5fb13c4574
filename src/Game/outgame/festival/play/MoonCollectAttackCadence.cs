/// <summary>
/// One blow after the other: a press that comes too soon is remembered until the next one is possible. No song uses it:
/// <see cref="MoonCollectAttackTimeline"/> also judges each press at its own moment.
/// </summary>
public sealed class MoonCollectAttackCadence
{
    readonly double _interval;
    MoonCollectDirection? _pending;

    public MoonCollectAttackCadence(double seconds) =>
        _interval =
            seconds > 0 && double.IsFinite(seconds) ? seconds : throw new ArgumentOutOfRangeException(nameof(seconds));

    public double NextAttackTime { get; private set; } = double.NegativeInfinity;
    public bool HasPending => _pending is not null;

    /// <summary>True when the hero strikes now.</summary>
    public bool Request(MoonCollectDirection direction, double songTime)
    {
        bool isReady = songTime >= NextAttackTime;
        _pending = isReady ? null : direction;
        if (isReady)
            NextAttackTime = songTime + _interval;
        return isReady;
    }

    /// <summary>True when the hero strikes now, the way that was remembered.</summary>
    public bool TryConsume(double songTime, out MoonCollectDirection direction)
    {
        direction = _pending ?? MoonCollectDirection.Up;
        return _pending is not null && songTime >= NextAttackTime && Request(direction, songTime);
    }
}
