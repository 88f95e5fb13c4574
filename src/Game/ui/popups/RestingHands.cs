using System.Numerics;
using Engine;

/// <summary>
/// Knows whether the player's hands have rested. Presses that only go on with walking and striking aren't meant for a
/// popup or a door that has just come: these take presses once they lie still and the hands have rested for a moment.
/// </summary>
public sealed class RestingHands
{
    const float RestSeconds = 0.5f,
        BlowSeconds = 2;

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
    float _rest = RestSeconds;
    TimeSpan _heardAt;
    double _pressedAt = double.NegativeInfinity,
        _restedAt = double.NegativeInfinity,
        _pause = double.PositiveInfinity,
        _pauseBefore = double.PositiveInfinity,
        _lookedUpAt = double.NegativeInfinity,
        _readAt = double.NegativeInfinity,
        _steeredAt = double.NegativeInfinity,
        _struckAt = double.NegativeInfinity,
        _foughtAt = double.NegativeInfinity,
        _pointedAt = double.NegativeInfinity,
        _thumbAt = double.NegativeInfinity,
        _clickedAt = double.NegativeInfinity,
        _calledAt = double.NegativeInfinity;

    public RestingHands()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += (pointer, place) =>
        {
            Press();
            Touch = (place, _pressedAt);
            if (!HasThumbRested())
                _thumbAt = _pressedAt;
            if (pointer == InputEvent.Mouse)
                _clickedAt = _pressedAt;
        };
        input.KeyPressed += _ => Press();
        VirtualController.OnVirtualMoveStart += _ =>
        {
            Steer();
            _pointedAt = _thumbAt = _steeredAt;
        };
        Game.Of<PlayerInputAction>().Move.Began += _ => Steer();
    }

    /// <summary>Whether the hands have rested, or have pressed on for long since the screen lies still.</summary>
    /// <param name="leastSeconds">The shortest pause that counts, since there are short ones in each fight.</param>
    public bool HaveRested(double stillSince, float leastSeconds = 0) =>
        HaveRestedFor(leastSeconds) || _clock.IsRealOver(stillSince + MostRests * Math.Max(_rest, leastSeconds));

    /// <summary>Whether the hands rest just now, and have for so long at least.</summary>
    public bool HaveRestedFor(float leastSeconds) => _clock.IsRealOver(_pressedAt + Math.Max(_rest, leastSeconds));

    /// <summary>When the newest press came, in real time.</summary>
    public double PressedAt => _pressedAt;

    /// <summary>Where and when a finger or the mouse has pressed last; null before.</summary>
    public (Vector2 Place, double At)? Touch { get; private set; }

    /// <summary>Whether the hands had rested before the newest press.</summary>
    public bool HavePaused => _restedAt == _pressedAt;

    /// <summary>
    /// Whether the player has missed a beat since then, or pointed somewhere else, and so knows what he sees.
    /// </summary>
    public bool HaveLookedUp(double since) => _lookedUpAt > since;

    /// <summary>
    /// Whether a press has come since then for which the player took his time, and so has read what was told.
    /// </summary>
    public bool HaveRead(double since) => _readAt > since;

    /// <summary>
    /// Whether a thumb that steers on the screen itself has rested. It presses on in the same place, however slowly,
    /// and a button may lie there now.
    /// </summary>
    public bool HasThumbRested(float inSeconds = 0) => _clock.IsRealOver(_thumbAt + BlowSeconds - inSeconds);

    /// <summary>
    /// Whether a click was meant: by a player who steers with keys, and doesn't strike with the mouse, too.
    /// </summary>
    public bool HaveClicked(double stillSince) =>
        _clickedAt > stillSince && _steeredAt > _pointedAt && _clock.IsRealOver(_pointedAt + BlowSeconds);

    /// <summary>
    /// Whether a press now would only go on with the hero's blows, also when nobody is left to be struck. After a while
    /// it counts as a step.
    /// </summary>
    public bool StillStrike =>
        _struckAt > _restedAt && !_clock.IsRealOver(_pressedAt + _rest) && !_clock.IsRealOver(_struckAt + BlowSeconds);

    /// <summary>Whether the hero's blows at a foe still go on, whatever stands there now.</summary>
    public bool StillFight => _foughtAt > _restedAt && !_clock.IsRealOver(_foughtAt + BlowSeconds);

    /// <summary>
    /// Whether the player has asked for whatever opens now, by a press that was none of the hero's steps and blows.
    /// </summary>
    public bool HaveCalled => _calledAt > _steeredAt && !_clock.IsRealOver(_calledAt + RestSeconds);

    /// <summary>Call it when the hero touches something that may open a popup.</summary>
    public void Call() => _calledAt = _clock.RealTime;

    /// <summary>Call it when the player points at another place than before.</summary>
    public void LookUp() => _lookedUpAt = _clock.RealTime;

    /// <summary>Call it when the hero strikes, which may be only when the press is let go.</summary>
    public void Strike(bool atFoe = false)
    {
        _struckAt = _pressedAt = _clock.RealTime;
        _heardAt = _clock.SinceStart;
        if (atFoe)
            _foughtAt = _struckAt;
    }

    void Press()
    {
        double now = _clock.RealTime;
        double pause = now - _pressedAt,
            slept = (_clock.SinceStart - _heardAt).TotalSeconds - pause;
        // Hands also rest while the machine sleeps, but not while a picture comes late.
        if (slept > LongestHitch)
            pause += slept;
        double beat = Math.Min(_pause, _pauseBefore),
            missed = beat < SlowestWalk ? Beats * beat : 0;
        if (pause > Math.Max(RestSeconds, missed))
            LookUp();
        if (pause > (beat < ReadingSeconds ? Math.Max(ReadingSeconds, missed) : ReadingSeconds))
            _readAt = now;
        (_pauseBefore, _pause, _heardAt) = (_pause, pause, _clock.SinceStart);
        if (pause > _rest)
        {
            _restedAt = now;
            _rest = RestSeconds;
        }
        _pressedAt = _calledAt = now;
    }

    void Steer()
    {
        float pause = (float)(_clock.RealTime - _steeredAt);
        if (pause < SlowestBeat)
            _rest = Math.Max(RestSeconds, Beats * pause);
        _steeredAt = _clock.RealTime;
    }
}
