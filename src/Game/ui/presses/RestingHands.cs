using System.Numerics;
using Engine;

/// <summary>
/// Knows in which rhythm the player presses, and when his hands have rested or left it. Steering asks here what a press
/// goes on with. What appears on the screen asks <see cref="ShownSince"/>, which knows when it came.
/// </summary>
public sealed class RestingHands
{
    const float RestSeconds = 0.5f;

    /// <summary>
    /// A player who steps slowly has rested only after a longer pause: this many times the one between his last two
    /// steps. Steps that are further apart than the slowest beat don't count as a rhythm.
    /// </summary>
    const float Beats = 1.5f,
        SlowestBeat = 1;

    /// <summary>
    /// The longest pause between two presses of any kind that still counts as a rhythm. A player who looks up from the
    /// fight leaves it.
    /// </summary>
    const float SlowestWalk = 1.5f;

    /// <summary>
    /// A pause in which a short line can be read. A player whose steps are further apart reads it between them.
    /// </summary>
    const float ReadingSeconds = 0.8f;

    /// <summary>When the game has stood still for longer than this, the machine was asleep.</summary>
    const float LongestHitch = 3;

    readonly Clock _clock = Game.Current.Clock;
    readonly Input _input = Game.Of<Input>();

    /// <summary>When the newest press came, by the clock that also counts the machine's sleep.</summary>
    TimeSpan _heardAt;

    /// <summary>How long <see cref="Pause"/> was for the press before the newest one.</summary>
    double _pauseBefore = double.PositiveInfinity;

    /// <summary>
    /// When the player last pressed something after a rest, after looking up from the fight, and after a pause in which
    /// he could have read a line.
    /// </summary>
    double _restedAt = double.NegativeInfinity,
        _lookedUpAt = double.NegativeInfinity,
        _readAt = double.NegativeInfinity;

    /// <summary>
    /// When the player last moved the hero, and when he last pressed anything or touched something with him.
    /// </summary>
    double _steeredAt = double.NegativeInfinity,
        _calledAt = double.NegativeInfinity;

    /// <summary>The ways for which keys are held down, and when the player last let one go, or the screen.</summary>
    readonly HashSet<Vector2> _waysHeld = [];
    double _letGoAt = double.NegativeInfinity;

    public RestingHands()
    {
        _input.PointerDown += (_, _) => Press(othersDown: _input.PointersDown - 1);
        _input.PointerUp += (_, _) => _letGoAt = _clock.RealTime;
        _input.KeyPressed += _ => Press(_input.PointersDown);
        PlayerInputAction steering = Game.Of<PlayerInputAction>();
        steering.Pressed += Steer;
        steering.Move.Began += way => _waysHeld.Add(way);
        steering.Move.Ended += LetGo;
        steering.Move.Lost += LetGo;
        Game.Own<ScreenPresses>().Begun += _ => Steer();
    }

    /// <summary>How long a pause must be to count as a rest. Longer for a player who steps slowly.</summary>
    public float Rest { get; private set; } = RestSeconds;

    /// <summary>Whether the hands are resting, and have been for at least so long.</summary>
    public bool HaveRestedFor(float leastSeconds) => _clock.IsRealOver(PressedAt + Math.Max(Rest, leastSeconds));

    /// <summary>When the newest press came, in real time.</summary>
    public double PressedAt { get; private set; } = double.NegativeInfinity;

    /// <summary>For how long the hands did nothing before the newest press.</summary>
    public double Pause { get; private set; } = double.PositiveInfinity;

    /// <summary>
    /// For how long the hands had held nothing that may steer the hero before the newest press. Less than
    /// <see cref="Pause"/> after a long press, as for a skill.
    /// </summary>
    public double PauseSinceLetGo { get; private set; } = double.PositiveInfinity;

    /// <summary>Whether the hands hold nothing that may steer the hero, and haven't for so long.</summary>
    public bool HaveLetGoFor(float seconds) => !IsHolding(_input.PointersDown) && _clock.IsRealOver(_letGoAt + seconds);

    /// <summary>Whether the hands had rested before the newest press.</summary>
    public bool HavePaused => _restedAt == PressedAt;

    /// <summary>Whether the hands have rested before any press since then.</summary>
    public bool HavePausedSince(double since) => _restedAt >= since;

    /// <summary>
    /// Whether the player has left his rhythm since then, or pointed at something else: he has seen what is new.
    /// </summary>
    public bool HaveLookedUp(double since) => _lookedUpAt > since;

    /// <summary>
    /// Whether the player has paused long enough before any press since then to have read a short line.
    /// </summary>
    public bool HaveRead(double since) => _readAt > since;

    /// <summary>
    /// Whether the player has asked for the popup that opens now: by a press that didn't move the hero, or by touching
    /// something with him.
    /// </summary>
    public bool HaveCalled => _calledAt > _steeredAt && !_clock.IsRealOver(_calledAt + RestSeconds);

    /// <summary>To be called when the hero touches something that may open a popup.</summary>
    public void Call() => _calledAt = _clock.RealTime;

    /// <summary>To be called when the player points at another place than before.</summary>
    public void LookUp() => _lookedUpAt = _clock.RealTime;

    /// <summary>To be called when the hands do something without a new press, such as letting a key go.</summary>
    public void KeepBusy()
    {
        PressedAt = _clock.RealTime;
        _heardAt = _clock.SinceStart;
    }

    bool IsHolding(int pointers) => pointers > 0 || _waysHeld.Count > 0;

    /// <param name="othersDown">How many fingers, or buttons of the mouse, were held down before.</param>
    void Press(int othersDown)
    {
        double now = _clock.RealTime,
            pause = now - PressedAt,
            slept = (_clock.SinceStart - _heardAt).TotalSeconds - pause;
        // The time in which the machine was asleep counts as a rest, but a short standstill of the game doesn't.
        if (slept > LongestHitch)
            pause += slept;
        double beat = Math.Min(Pause, _pauseBefore),
            missedBeat = beat < SlowestWalk ? Beats * beat : 0,
            toLookUp = Math.Max(RestSeconds, missedBeat),
            toRead = beat < ReadingSeconds ? Math.Max(ReadingSeconds, missedBeat) : ReadingSeconds;
        if (pause > toLookUp)
            _lookedUpAt = now;
        if (pause > toRead)
            _readAt = now;
        if (pause > Rest)
        {
            _restedAt = now;
            Rest = RestSeconds;
        }
        (_pauseBefore, Pause) = (Pause, pause);
        // A key that is pressed now isn't among those that are held yet.
        PauseSinceLetGo = IsHolding(othersDown) ? 0 : Math.Max(now - _letGoAt, slept > LongestHitch ? slept : 0);
        KeepBusy();
        _calledAt = now;
    }

    void LetGo(Vector2 way)
    {
        _waysHeld.Remove(way);
        _letGoAt = _clock.RealTime;
    }

    void Steer()
    {
        float pause = (float)(_clock.RealTime - _steeredAt);
        if (pause < SlowestBeat)
            Rest = Math.Max(RestSeconds, Beats * pause);
        _steeredAt = _clock.RealTime;
    }
}
