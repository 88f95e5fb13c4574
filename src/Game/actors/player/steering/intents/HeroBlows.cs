using Engine;

/// <summary>
/// Knows whether a press only goes on with the hero's blows: it came so quickly that the player can't have seen yet
/// what the last one did.
/// </summary>
/// <remarks>
/// Such a press is one blow too many. Where it would do harm, one of these keeps it from that:
/// <list type="bullet">
/// <item>
/// The hero would run into the gap of a foe that has gone, and maybe into the next blow. So he strikes the air: see
/// <see cref="MissedFoe"/>.
/// </item>
/// <item>He would leave the room, since a gate has just opened: <see cref="IsStillStriking"/>.</item>
/// <item>
/// He would waste what has come out of the thing that he broke, or go through the gap in a wall:
/// <see cref="IsStillStrikingOn"/>.
/// </item>
/// <item>The last blow at a wall would cost him a pickaxe: <see cref="IsStillFighting"/>.</item>
/// </list>
/// What else a second click at the same place means, <see cref="ClickMeaning"/> says.
/// <para>Whether a hand goes on has several answers, since each mistake costs something else:</para>
/// <code>
/// IsStillStriking         until it pauses, rests, points elsewhere, or for 2 s
/// IsStillStrikingOn       the same, at that cell
/// IsStillFighting         until it pauses, or for 2 s after a blow at a foe
/// RoomClick.IsOneOfMany   until it pauses or points elsewhere
/// MissedFoe               until a hand can have noticed that the foe has gone
/// </code>
/// What a pause is, <see cref="RestingHands"/> say: it depends on how quickly the player presses.
/// </remarks>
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
    /// Whether a press now would only be one more blow, whatever the last one struck. A click at another place is aimed
    /// there.
    /// </summary>
    public bool IsStillStriking =>
        GoesOn(_struckAt) && !_hands.HaveRestedFor(0) && !_hands.HaveLookedUp(since: _struckAt);

    /// <summary>
    /// Whether the player hasn't paused since the last blow at a foe. Unlike <see cref="IsStillStriking"/> it lets the
    /// hero strike a wall until it is open, and stays true while the hands rest: he may strike on by himself.
    /// </summary>
    public bool IsStillFighting => GoesOn(_foughtAt);

    /// <summary>Whether a press that leads there would only be one more blow at that cell.</summary>
    public bool IsStillStrikingOn(Grid cell) => IsStillStriking && _struckOn == cell;

    /// <summary>
    /// Call it when the hero strikes since the player wants it, which may be only when the press is let go. The hands
    /// of the player count as busy.
    /// </summary>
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
