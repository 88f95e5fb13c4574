using Engine;

/// <summary>
/// Whoever still walks or strikes as something comes before him means nothing by it. A popup that he hasn't called
/// himself hears him as soon as it lies still and his hands have rested for a moment, and so does a door.
/// </summary>
public sealed class RestingHands
{
    const float RestSeconds = 0.5f,
        BlowSeconds = 2;

    /// <summary>
    /// Whoever walks and strikes slowly rests when he misses a beat; what is slower still is no beat.
    /// </summary>
    const float Beats = 1.5f,
        SlowestBeat = 1;

    /// <summary>Presses that are further apart are no beat, however regular.</summary>
    const float SlowestWalk = 1.5f;

    /// <summary>Whoever presses on for so many rests means it after all.</summary>
    const int MostRests = 4;

    readonly Clock _clock = Game.Current.Clock;
    float _rest = RestSeconds;
    TimeSpan _heardAt;
    double _pressedAt = double.NegativeInfinity,
        _restedAt = double.NegativeInfinity,
        _pause = double.PositiveInfinity,
        _pauseBefore = double.PositiveInfinity,
        _lookedUpAt = double.NegativeInfinity,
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
        input.PointerDown += (pointer, _) =>
        {
            Press();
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

    /// <summary>Since what he sees lies still.</summary>
    /// <param name="leastSeconds">In a fight a short pause is none.</param>
    public bool HaveRested(double stillSince, float leastSeconds = 0)
    {
        float rest = Math.Max(_rest, leastSeconds);
        return _clock.IsRealOver(_pressedAt + rest) || _clock.IsRealOver(stillSince + MostRests * rest);
    }

    /// <summary>Before the newest press.</summary>
    public bool HavePaused => _restedAt == _pressedAt;

    /// <summary>He has seen what there is since then: he has missed a beat, or pointed somewhere else.</summary>
    public bool HaveLookedUp(double since) => _lookedUpAt > since;

    /// <summary>
    /// Whoever has steered on the screen itself presses on in the same place, however slowly, and a button may lie
    /// there now.
    /// </summary>
    public bool HasThumbRested(float inSeconds = 0) => _clock.IsRealOver(_thumbAt + BlowSeconds - inSeconds);

    /// <summary>Whoever walks and strikes with keys means what he clicks, unless he strikes with both.</summary>
    public bool HaveClicked(double stillSince) =>
        _clickedAt > stillSince && _steeredAt > _pointedAt && _clock.IsRealOver(_pointedAt + BlowSeconds);

    /// <summary>
    /// What he presses now goes on with his blows, whoever was there to be struck. After a while he only walks.
    /// </summary>
    public bool StillStrike =>
        _struckAt > _restedAt && !_clock.IsRealOver(_pressedAt + _rest) && !_clock.IsRealOver(_struckAt + BlowSeconds);

    /// <summary>As <see cref="StillStrike"/>, but these blows began at a foe, whatever stands there now.</summary>
    public bool StillFight => _foughtAt > _restedAt && !_clock.IsRealOver(_foughtAt + BlowSeconds);

    /// <summary>
    /// Whatever opens now has been asked for, by a press that was none of the hero's steps and blows.
    /// </summary>
    public bool HaveCalled => _calledAt > _steeredAt && !_clock.IsRealOver(_calledAt + RestSeconds);

    /// <summary>The hero touches something that may open a popup.</summary>
    public void Call() => _calledAt = _clock.RealTime;

    /// <summary>He points at another place than before.</summary>
    public void LookUp() => _lookedUpAt = _clock.RealTime;

    /// <summary>The hero strikes, perhaps only now that the press is let go.</summary>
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
        // Hands also rest while the machine sleeps.
        double pause = Math.Max(now - _pressedAt, (_clock.SinceStart - _heardAt).TotalSeconds);
        double beat = Math.Min(_pause, _pauseBefore);
        if (pause > Math.Max(RestSeconds, beat < SlowestWalk ? Beats * beat : 0))
            LookUp();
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
