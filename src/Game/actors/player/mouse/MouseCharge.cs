using System.Numerics;
using Engine;

/// <summary>
/// The mouse while it is held: the hero who charges by it turns with it, and when it is let go, that may have been a
/// click all the same. Slow hands charge for a moment before each click.
/// </summary>
sealed class MouseCharge(ClickReader reader)
{
    /// <summary>
    /// A mouse that has moved so far was moved on purpose, in canvas units. Further than between two clicks, since here
    /// a hand that trembles would turn the hero, or send him off.
    /// </summary>
    const float Moved = 24;

    /// <summary>Where the press began, and where the mouse was when the hero was turned last, on the canvas.</summary>
    Vector2 _from,
        _aimedFrom;

    /// <summary>The cell on which the press began, whatever was seen there; null for none.</summary>
    Grid? _fromCell;

    public void Begin(Vector2 place, RoomView view)
    {
        _from = _aimedFrom = place;
        _fromCell = view.CellAt(place);
    }

    /// <summary>
    /// The way in which the hero has to charge: at the foe who is under the mouse by now, or to where the mouse has
    /// moved. While it rests, the press keeps its way, though the view may move under it. Null as long as it is a tap.
    /// </summary>
    public Direction? Turn(Press press, RoomView view)
    {
        Vector2 place = Game.Of<Input>().MousePlace,
            seen = view.Camera.ToWorld(place);
        Enemy? foe = SeenFoes.StandingAt(seen);
        // A slow click out of the red may be on a face, and isn't over yet.
        bool isTap = view.Hero.thisController.PressEnds.IsTap(press),
            hasMoved = Vector2.Distance(place, _aimedFrom) > Moved;
        if (!hasMoved && (foe is null || isTap))
            return isTap ? null : press.HeldWay;
        _aimedFrom = place;
        return ChargeAim.At(foe, seen, view);
    }

    /// <summary>
    /// Takes the click that the player means by letting go there. The first of these that is true says which:
    /// <list type="number">
    /// <item>The press was quicker than any charge: it means where it began, also if he couldn't charge now.</item>
    /// <item>He has gone on to another press, and no longer thinks of the mouse.</item>
    /// <item>A cell there leads out of the red (<see cref="ClickedRefuge.FindAtEnd"/>): that cell.</item>
    /// <item>The mouse was moved, and the press is still a tap: what is there now.</item>
    /// </list>
    /// </summary>
    /// <returns>Null if the press ends as it is, and <see cref="PressEnds"/> say how.</returns>
    public ClickMeaning? TakeNewClick(Vector2 place, Press press, RoomView view)
    {
        PlayerController steering = view.Hero.thisController;
        if (!PressEnds.IsLongEnoughToCharge(press) || steering.HeldPresses.Now is { } counting && counting != press)
            return null;
        bool hasMoved = Vector2.Distance(place, _from) > Moved;
        RoomClick click = reader.ClickAt(place, view);
        if (ClickedRefuge.FindAtEnd(click, isChosen: hasMoved && click.Cell != _fromCell) is { } flight)
            return reader.Remember(flight, place);
        if (!hasMoved || !steering.PressEnds.IsTap(press))
            return null;
        // The player has gone on to something else, and maybe not in the room.
        return (RoomView.IsBareAt(place) ? reader.Take(place, view) : null) ?? new ClickedHero(view.Own);
    }
}
