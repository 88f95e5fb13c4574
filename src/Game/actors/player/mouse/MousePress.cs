using System.Numerics;
using Engine;

/// <summary>
/// The button of the mouse while it is held. The hero who charges by it turns with the mouse. Slow hands charge for a
/// moment before each click, so where it is let go it may mean another one.
/// </summary>
/// <param name="from">Where the mouse was when it went down, on the canvas.</param>
sealed class MousePress(ClickMeaning click, Vector2 from, RoomView view, ClickReader reader)
    : Press(ChargeAim.Of(click, view.Camera.ToWorld(from), view), click)
{
    /// <summary>
    /// A mouse that has moved so far was moved on purpose, in canvas units. Further than between two clicks, since here
    /// a hand that trembles would turn the hero, or send him off.
    /// </summary>
    const float Moved = 24;

    readonly Vector2 _from = from;

    /// <summary>The cell on which it began, whatever was seen there; null for none.</summary>
    readonly Grid? _fromCell = view.CellAt(from);

    /// <summary>Where the mouse was when the hero was turned last, on the canvas.</summary>
    Vector2 _aimedFrom = from;

    static Vector2 Place => Game.Of<Input>().MousePlace;

    bool HasMoved => Vector2.Distance(Place, _from) > Moved;

    /// <summary>
    /// The way in which the hero has to turn who charges by it: to the foe who is under the mouse by now, or else to
    /// where the mouse has moved. Null if it rests, since the view may move under it, and that turns nobody.
    /// </summary>
    public Direction? Turn(RoomView now)
    {
        Vector2 seen = now.Camera.ToWorld(Place);
        Enemy? foe = SeenFoes.StandingAt(seen);
        // A slow click out of the red may be on a face, and isn't over yet.
        bool isAimed = foe is not null && !now.Hero.thisController.PressEnds.IsTap(this);
        if (!isAimed && Vector2.Distance(Place, _aimedFrom) <= Moved)
            return null;
        _aimedFrom = Place;
        return ChargeAim.At(foe, seen, now);
    }

    public override bool MeansNewClick(bool isTap) =>
        isTap && HasMoved || RoomView.Now is { } now && FindFlight(now) is not null;

    public override ClickMeaning? TakeNewClick()
    {
        if (RoomView.Now is not { } now)
            return null;
        if (FindFlight(now) is { } flight)
            return reader.Remember(flight, Place);
        // The player has gone on to something else, and maybe not in the room.
        return RoomView.IsBareAt(Place) ? reader.Take(Place, now) : null;
    }

    ClickMeaning? FindFlight(RoomView now)
    {
        RoomClick there = reader.ClickAt(Place, now);
        return ClickedRefuge.FindAtEnd(there, isChosen: HasMoved && there.Cell != _fromCell);
    }
}
