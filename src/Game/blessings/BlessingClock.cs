/// <summary>
/// A repeating timer in the time of blessings (<see cref="BlessingTimeHelper"/>). Time beyond the interval counts
/// towards the next one.
/// </summary>
public struct BlessingClock
{
    float _seconds;

    public void Restart() => _seconds = 0;

    /// <summary>True when an interval is over, at most once per step.</summary>
    /// <param name="every">The interval in seconds. At 0 the timer stands still.</param>
    public bool Tick(float deltaTime, float every)
    {
        if (every <= 0)
            return false;
        _seconds += BlessingTimeHelper.GetScaledDeltaTime(deltaTime);
        if (_seconds < every)
            return false;
        _seconds -= every;
        return true;
    }

    /// <summary>Call this if a tick couldn't be used: the next step ticks again.</summary>
    public void KeepReady(float every) => _seconds = every;
}
