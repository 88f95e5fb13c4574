/// <summary>
/// Lets the hero strike only as often as he can: a press that comes too soon is remembered until he can strike again.
/// The songs use <see cref="MoonCollectAttackTimeline"/> instead, which also judges each press at the moment it was
/// made.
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

    /// <summary>True when the hero strikes now, in the direction of the press that was remembered.</summary>
    public bool TryConsume(double songTime, out MoonCollectDirection direction)
    {
        direction = _pending ?? MoonCollectDirection.Up;
        return _pending is not null && songTime >= NextAttackTime && Request(direction, songTime);
    }
}
