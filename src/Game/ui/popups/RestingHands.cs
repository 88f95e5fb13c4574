using Engine;

/// <summary>
/// Knows whether the player's hands have rested. Presses that only go on with walking and striking aren't meant for a
/// popup or a door that has just come: these take presses once they lie still and the hands have rested for a moment.
/// </summary>
public sealed class RestingHands
{
    const float RestSeconds = 0.5f;

    /// <summary>
    /// A player who steps slowly has rested when he misses a beat: a pause of so many times the last one. Steps that
    /// are further apart than the slowest beat have none.
    /// </summary>
    const float Beats = 1.5f,
        SlowestBeat = 1;

    /// <summary>
    /// The most seconds between presses of any kind that still count as a beat, which a player misses to look up.
    /// </summary>
    const float SlowestWalk = 1.5f;

    /// <summary>
    /// A pause in which a short line is read. Steps that are further apart leave time for it, too.
    /// </summary>
    const float ReadingSeconds = 0.8f;

    /// <summary>The most seconds that the game stands still without the machine being asleep.</summary>
    const float LongestHitch = 3;

    /// <summary>A player who presses on for the time of so many rests means it after all.</summary>
    const int MostRests = 4;

    readonly Clock _clock = Game.Current.Clock;

    /// <summary>How long these hands must lie still to have rested, at the beat of their steps.</summary>
    float _rest = RestSeconds;

    /// <summary>When the newest press came, by the clock that also counts the machine's sleep.</summary>
    TimeSpan _heardAt;
    double _restedAt = double.NegativeInfinity,
        _pause = double.PositiveInfinity,
        _pauseBefore = double.PositiveInfinity,
        _lookedUpAt = double.NegativeInfinity,
        _readAt = double.NegativeInfinity,
        _steeredAt = double.NegativeInfinity,
        _calledAt = double.NegativeInfinity;

    public RestingHands()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += (_, _) => Press();
        input.KeyPressed += _ => Press();
        VirtualController.OnVirtualMoveStart += _ => Steer();
        Game.Of<PlayerInputAction>().Move.Began += _ => Steer();
    }

    /// <summary>Whether the hands have rested, or have pressed on for long since the screen lies still.</summary>
    /// <param name="leastSeconds">The shortest pause that counts, since there are short ones in each fight.</param>
    public bool HaveRested(double stillSince, float leastSeconds = 0) =>
        HaveRestedFor(leastSeconds) || _clock.IsRealOver(stillSince + MostRests * Math.Max(_rest, leastSeconds));

    /// <summary>Whether the hands rest just now, and have for so long at least.</summary>
    public bool HaveRestedFor(float leastSeconds) => _clock.IsRealOver(PressedAt + Math.Max(_rest, leastSeconds));

    /// <summary>When the newest press came, in real time.</summary>
    public double PressedAt { get; private set; } = double.NegativeInfinity;

    /// <summary>Whether the hands had rested before the newest press.</summary>
    public bool HavePaused => _restedAt == PressedAt;

    /// <summary>Whether a press has come since then before which the hands had rested.</summary>
    public bool HavePausedSince(double since) => _restedAt >= since;

    /// <summary>
    /// Whether the player has missed a beat since then, or pointed somewhere else, and so knows what he sees.
    /// </summary>
    public bool HaveLookedUp(double since) => _lookedUpAt > since;

    /// <summary>
    /// Whether a press has come since then for which the player took his time, and so has read what was told.
    /// </summary>
    public bool HaveRead(double since) => _readAt > since;

    /// <summary>
    /// Whether the player has asked for whatever opens now, by a press that was none of the hero's steps and blows.
    /// </summary>
    public bool HaveCalled => _calledAt > _steeredAt && !_clock.IsRealOver(_calledAt + RestSeconds);

    /// <summary>Call it when the hero touches something that may open a popup.</summary>
    public void Call() => _calledAt = _clock.RealTime;

    /// <summary>Call it when the player points at another place than before.</summary>
    public void LookUp() => _lookedUpAt = _clock.RealTime;

    /// <summary>Call it when the hands do something without a new press, such as letting one go.</summary>
    public void KeepBusy()
    {
        PressedAt = _clock.RealTime;
        _heardAt = _clock.SinceStart;
    }

    void Press()
    {
        double now = _clock.RealTime,
            pause = now - PressedAt,
            slept = (_clock.SinceStart - _heardAt).TotalSeconds - pause;
        // Hands also rest while the machine sleeps, but not while a picture comes late.
        if (slept > LongestHitch)
            pause += slept;
        double beat = Math.Min(_pause, _pauseBefore),
            missedBeat = beat < SlowestWalk ? Beats * beat : 0,
            toLookUp = Math.Max(RestSeconds, missedBeat),
            toRead = beat < ReadingSeconds ? Math.Max(ReadingSeconds, missedBeat) : ReadingSeconds;
        if (pause > toLookUp)
            _lookedUpAt = now;
        if (pause > toRead)
            _readAt = now;
        if (pause > _rest)
        {
            _restedAt = now;
            _rest = RestSeconds;
        }
        (_pauseBefore, _pause) = (_pause, pause);
        KeepBusy();
        _calledAt = now;
    }

    void Steer()
    {
        float pause = (float)(_clock.RealTime - _steeredAt);
        if (pause < SlowestBeat)
            _rest = Math.Max(RestSeconds, Beats * pause);
        _steeredAt = _clock.RealTime;
    }
}
