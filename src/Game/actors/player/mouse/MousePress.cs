using System.Numerics;
using Engine;

/// <summary>
/// The button of the mouse while it is held. A hero who charges by it turns with the mouse. Where it is let go, it may
/// be a new click.
/// </summary>
/// <param name="from">Where the mouse was when it went down, on the canvas.</param>
sealed class MousePress(ClickMeaning click, Vector2 from, RoomView view)
    : Press(ChargeAim.Of(click, view.Camera.ToWorld(from), view))
{
    /// <summary>
    /// A mouse that has moved so far was moved on purpose, in canvas units. Further than between two clicks, since here
    /// a hand that trembles would turn the hero, or send him off.
    /// </summary>
    const float Moved = 24;

    readonly Vector2 _from = from;

    /// <summary>Where the mouse was when the hero was turned last, on the canvas.</summary>
    Vector2 _aimedFrom = from;

    static Vector2 Place => Game.Of<Input>().MousePlace;

    public override bool IsClick => true;

    bool HasMoved => Vector2.Distance(Place, _from) > Moved;

    public override IWish? WishOf(PlayerController steering)
    {
        bool hasLeft = HasMoved && HeldWay != BegunWay;
        return hasLeft ? base.WishOf(steering) : click.ErrandOf(steering, Glance);
    }

    /// <summary>
    /// The way to which the hero has to turn while he charges by it: to the foe that is under the mouse by now, or else
    /// to where the mouse has moved. Null if it rests, since the view may move under it, and that turns nobody.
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

    /// <summary>
    /// Whether it is a new click where it is let go, and not one where it began. The first of these that is true says
    /// so:
    /// <list type="number">
    /// <item>It was quicker than any charge, or the player has gone on to another press: no.</item>
    /// <item>The mouse has moved, and the press is a tap: yes.</item>
    /// <item>It leads the hero out of the red there: yes, however long he has charged by it.</item>
    /// </list>
    /// </summary>
    /// <param name="there">What a click there would be.</param>
    public bool IsNewClick(RoomClick there, RoomView view)
    {
        PlayerController steering = there.Hero.thisController;
        if (!PressEnds.IsLongEnoughToCharge(this) || (steering.HeldPresses.Now ?? this) != this)
            return false;
        if (HasMoved && steering.PressEnds.IsTap(this))
            return true;
        bool isChosen = HasMoved && view.CellAt(Place) != view.CellAt(_from);
        // A charge isn't worth a plain blow.
        return ClickedRefuge.IsAtEnd(there, isChosen)
            && ClickMeaning.Of(there with { Last = null }) is { IsBlow: false };
    }
}
