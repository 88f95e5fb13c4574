/// <summary>
/// Comes round every so many seconds of the blessings' time. What is left over counts for the next round.
/// </summary>
public struct BlessingClock
{
    float _seconds;

    public void Restart() => _seconds = 0;

    /// <summary>True when it comes round, once a step at most.</summary>
    /// <param name="every">Seconds; without any it stands still.</param>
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

    /// <summary>Nobody has use for this round yet, so the next step offers it again.</summary>
    public void KeepReady(float every) => _seconds = every;
}
