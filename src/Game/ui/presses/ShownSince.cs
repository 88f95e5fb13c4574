using Engine;

/// <summary>
/// Something new on the screen that the player may not have expected: a popup, a message, an open door. It is made when
/// that is shown, and asked whether a press can be meant for it. In a fight players keep pressing in a rhythm, and
/// would otherwise answer what they haven't read, and lose a card, a gem or a choice.
/// </summary>
public sealed class ShownSince
{
    /// <summary>A press that comes sooner was meant for what lay there before.</summary>
    public const float UnseenSeconds = 0.4f;

    /// <summary>The least rest for what comes in the middle of a fight, where there are short pauses, too.</summary>
    public const float FightRestSeconds = 1;

    /// <summary>A player who goes on pressing for this many times the length of a rest does mean it.</summary>
    const int MostRests = 4;

    readonly Clock _clock = Game.Current.Clock;
    readonly RestingHands _hands = Game.Own<RestingHands>();
    readonly double _at;
    readonly float _unseenSeconds,
        _leastRestSeconds;
    bool _haveRested,
        _takesPresses;

    /// <param name="unseenSeconds">For how long nobody can have seen it, so that a rest means nothing yet.</param>
    /// <param name="leastRestSeconds">
    /// The shortest pause that counts. With 0, any does that breaks the rhythm of the hands.
    /// </param>
    public ShownSince(float unseenSeconds = 0, float leastRestSeconds = 0)
    {
        _at = _clock.RealTime;
        (_unseenSeconds, _leastRestSeconds) = (Math.Max(0, unseenSeconds), leastRestSeconds);
    }

    /// <summary>Whether the player can have seen it.</summary>
    public bool IsSeen => HasLasted(_unseenSeconds);

    /// <summary>Whether a press can be meant for it. Once that is so, it stays so.</summary>
    public bool TakesPresses
    {
        get
        {
            Look();
            return _takesPresses;
        }
    }

    /// <summary>
    /// Whether the hands have rested. Unlike <see cref="TakesPresses"/>, this never comes true by pressing on and on.
    /// </summary>
    public bool HaveHandsRested
    {
        get
        {
            Look();
            return _haveRested;
        }
    }

    /// <summary>
    /// Whether the player has clicked since then and meant it, however busy his other hand is: he steers by keys.
    /// </summary>
    public bool WasClicked => Game.Own<PointingHand>().HasClicked(_at);

    /// <summary>Whether the player has left his rhythm since then, or pointed at something else.</summary>
    public bool WasLookedAt => _hands.HaveLookedUp(_at);

    /// <summary>Whether the player has paused for long enough since then to read a short line.</summary>
    public bool WasRead => _hands.HaveRead(_at);

    /// <summary>Whether the player has pressed anything since then.</summary>
    public bool WasPressed => _hands.PressedAt > _at;

    public bool HasLasted(float seconds) => _clock.IsRealOver(_at + seconds);

    /// <summary>There presses are long for skills, and hands that hold something down don't rest.</summary>
    bool IsInFight => _leastRestSeconds > 0;

    double PauseBefore => IsInFight ? Math.Min(_hands.Pause, _hands.PauseSinceLetGo) : _hands.Pause;

    void Look()
    {
        if (_haveRested || !IsSeen)
            return;
        // Whoever asks only when a press comes gets the same answer: that press has ended the rest. The one that has
        // brought this to the screen doesn't count.
        bool hasPressEndedRest =
            _hands.HavePaused && PauseBefore > _leastRestSeconds && _hands.PressedAt > _at + _unseenSeconds;
        _haveRested =
            hasPressEndedRest
            || _hands.HaveRestedFor(_leastRestSeconds) && (!IsInFight || _hands.HaveLetGoFor(_leastRestSeconds));
        _takesPresses |=
            _haveRested || HasLasted(_unseenSeconds + MostRests * Math.Max(_hands.Rest, _leastRestSeconds));
    }
}
