using System.Numerics;
using Engine;

/// <summary>
/// The mouse while the hero charges by it: he turns with it, and when it is let go, that may have been a click all the
/// same. Slow hands charge for a moment before each click, and whoever has to get away doesn't wait for his skill.
/// </summary>
sealed class MouseCharge(ClickReader reader)
{
    /// <summary>Where the mouse was when the hero was turned last.</summary>
    Vector2 _aimedFrom;

    static Clock Clock => Game.Current.Clock;

    public void Begin(Vector2 place) => _aimedFrom = place;

    /// <summary>
    /// The way in which the hero has to turn: to the foe who is under the mouse by now, or else to where the mouse has
    /// moved. Null if it rests, since the view may move under it, and that turns nobody.
    /// </summary>
    public Direction? Turn(MousePress press, Camera camera, Player hero, Grid cell)
    {
        Vector2 place = Game.Of<Input>().MousePlace,
            seen = camera.ToWorld(place);
        Grid? foe = SeenFoes.StandingAt(seen)?.ThisGrid;
        // A slow click out of the red may be on a face, and isn't over yet.
        if ((foe is null || !IsOver(press)) && Vector2.Distance(place, _aimedFrom) <= MousePress.Moved)
            return null;
        _aimedFrom = place;
        return PlayerController.ConvertInputToDirection(ChargeAim.At(foe, seen, hero, cell));
    }

    /// <summary>The click that a press was which ends there; null if it was to charge.</summary>
    public MousePress? ClickAtEnd(MousePress press, Vector2 place, Camera camera, Player hero, Grid cell)
    {
        bool hasMoved = press.HasMovedTo(place),
            isFull = hero.IsHoldChannelActive || hero.thisController.IsChargeSkillReadyToRelease();
        if (reader.FindRefuge(place, camera, hero, cell) is { } refuge)
        {
            // A charge that would hit somebody now counts for more, unless the player has moved the mouse out of the
            // red. Two steps away a mouse that rests may be on the face of a foe.
            bool isMeant = hasMoved && refuge != press.Click.Goal,
                isBeside = refuge.StepsTo(cell) == 1;
            if (isMeant || isBeside && !(isFull && hero.ReachesFoe))
                return press with { Click = new(refuge, null, default), Glance = Glance.Now };
        }
        // Where no foe is left nobody means to charge, however long the press was.
        if (isFull || SeenFoes.MayBeLeft && IsOver(press))
            return null;
        if (!hasMoved)
            return press;
        // The player has gone on to something else, maybe to a button before the room.
        ClickMeaning? there = Game.Current.Screens.Covers(place) ? null : reader.Read(place, camera, hero, cell);
        return press with { Click = there ?? new(cell, null, default) };
    }

    /// <summary>Whether it has lasted too long for a slow click.</summary>
    static bool IsOver(MousePress press) => Clock.IsRealOver(press.Glance.PressedAt + Press.SlowTapSeconds);
}
