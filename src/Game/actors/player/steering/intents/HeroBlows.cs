using Engine;

/// <summary>
/// Knows whether a press only goes on with the hero's blows: it came so quickly that the player can't have seen yet
/// what the last one did.
/// </summary>
public sealed class HeroBlows
{
    /// <summary>From so many seconds after the last blow on, no press goes on with the blows.</summary>
    const float MostSeconds = 2;

    readonly Clock _clock = Game.Current.Clock;
    readonly RestingHands _hands = Game.Own<RestingHands>();
    double _struckAt = double.NegativeInfinity,
        _foughtAt = double.NegativeInfinity;

    Grid? _struckOn;

    /// <summary>
    /// Whether a press now would only be one more blow, whatever the last one struck. Ask it where such a press would
    /// lead the hero somewhere.
    /// </summary>
    public bool IsStillStriking => GoesOn(_struckAt) && !_hands.HaveRestedFor(0);

    /// <summary>
    /// Whether the blows at a foe still go on, whatever stands there now. Ask it where a blow would cost something:
    /// unlike <see cref="IsStillStriking"/> it lets the player strike a wall until it is open.
    /// </summary>
    public bool IsStillFighting => GoesOn(_foughtAt);

    /// <summary>Whether a press that leads there would only be one more blow at that cell.</summary>
    public bool IsStillStrikingOn(Grid cell) => IsStillStriking && _struckOn == cell;

    /// <summary>Call it when the hero strikes, which may be only when the press is let go.</summary>
    /// <param name="on">The cell that he strikes; null for a skill.</param>
    public void Note(Grid? on = null, bool atFoe = false)
    {
        _hands.KeepBusy();
        (_struckAt, _struckOn) = (_clock.RealTime, on);
        if (atFoe)
            _foughtAt = _struckAt;
    }

    bool GoesOn(double since) => !_hands.HavePausedSince(since) && !_clock.IsRealOver(since + MostSeconds);
}
