using System.Numerics;
using Engine;

/// <summary>
/// Finds out what a click into the room means. It can be, in this order: a step out of danger, a blow, a thing to use,
/// or a cell to walk to. Fights are quicker than hands, so it means what the player saw a moment ago.
/// </summary>
sealed class ClickReader
{
    /// <summary>How far the mouse moves in a hand that tries to keep still, in canvas units.</summary>
    const float Trembles = 12;

    /// <summary>How long a hand takes to follow the view.</summary>
    const float ViewSeconds = 0.2f;

    /// <summary>Where the camera was during the last <see cref="ViewSeconds"/>, the oldest view first.</summary>
    readonly Queue<(double At, Vector2 Place)> _views = new();

    /// <summary>Where the last click was, on the canvas.</summary>
    Vector2 _place;

    /// <summary>What the last click meant, and its real time; null once the mouse has moved.</summary>
    (ClickMeaning Meaning, double At)? _last;

    static Clock Clock => Game.Current.Clock;

    /// <summary>Call it in each step.</summary>
    public void RememberView(Camera camera)
    {
        _views.Enqueue((Clock.RealTime, camera.Object.Position));
        while (Clock.IsRealOver(_views.Peek().At + ViewSeconds))
            _views.Dequeue();
    }

    public void ForgetViews() => _views.Clear();

    /// <summary>
    /// What the click means; null where there is no floor. Scenery that was clicked on gives its dull knock right away,
    /// since the hero may be too far off to hit it.
    /// </summary>
    /// <param name="place">On the canvas.</param>
    /// <param name="own">The cell on which the hero stands.</param>
    public ClickMeaning? Read(Vector2 place, Camera camera, Player hero, Grid own)
    {
        if (Vector2.Distance(place, _place) >= Trembles)
        {
            Game.Own<RestingHands>().LookUp();
            _last = null;
        }
        _place = place;
        // An impatient hand clicks twice, and means one step.
        if (
            _last is ({ IsAtFoe: false } step, var at)
            && hero.MoveSystem.IsMoving
            && SeenFoes.MayBeLeft
            && at >= Glance.Now.SeenAt
        )
            return step;
        ClickMeaning? meaning = MeaningOf(AsSeen(place, camera, hero, own));
        _last = meaning is { } found ? (found, Clock.RealTime) : null;
        return meaning;
    }

    /// <summary>
    /// The cell onto which a click there would lead the hero out of danger; null for none. Where nothing was about to
    /// land on him when the player decided, there is none.
    /// </summary>
    /// <param name="place">On the canvas.</param>
    /// <param name="own">The cell on which the hero stands.</param>
    public Grid? FindRefuge(Vector2 place, Camera camera, Player hero, Grid own) =>
        Glance.Now.MayHaveSeenRed(own) ? RefugeAt(AsSeen(place, camera, hero, own)) : null;

    /// <summary>
    /// The click at the place that the player saw when deciding to click. That only matters while there are foes: then
    /// the view moves in fits and starts, whereas on a calm walk it glides, and the hand goes with it.
    /// </summary>
    RoomClick AsSeen(Vector2 place, Camera camera, Player hero, Grid own)
    {
        Vector2 now = camera.ToWorld(place);
        RoomClick click = new(now, now, hero, own, _last?.Meaning);
        if (!SeenFoes.MayBeLeft || !_views.TryPeek(out (double At, Vector2 Place) view))
            return click;
        RoomClick seen = click with { Seen = now + view.Place - camera.Object.Position };
        // A player who clicks beside the hero wants him to step there, even if the hero was seen there a moment ago.
        return IsOnHeroAlone(seen) ? click : seen;
    }

    static ClickMeaning? MeaningOf(RoomClick click)
    {
        if (FlightOf(click) is { } refuge)
        {
            // A short click leads past a foe who is seen there, but a press that is held charges at that foe.
            Grid? charged = click.IsBeside(refuge) ? null : SeenFoes.At(click.Seen)?.ThisGrid;
            return new(refuge, ChargeAim: ChargeAim.ToCell(charged ?? refuge, click.Seen, click.Hero, click.Own));
        }
        if (ClickedBlow.Find(click) is { } blow)
            return blow;
        Grid? thing = SeenThings.At(click.Seen);
        if (IsFloorBehind(thing, click))
            thing = null;
        if (thing is null)
            SeenThings.SceneryAt(click.Seen)?.Knock();
        return (thing ?? GroundAt(click)) is { } goal
            ? new(goal, ChargeAim: ChargeAim.ToMouse(click.Seen, click.Hero))
            : null;
    }

    /// <summary>
    /// The cell onto which the click leads the hero out of the red, whatever picture covers that cell; null if it is no
    /// flight. A flight that wasn't meant costs a blow, but a blow that wasn't meant costs health.
    /// </summary>
    static Grid? FlightOf(RoomClick click) => Red.Endangers(click.Own) && !IsAtFace(click) ? RefugeAt(click) : null;

    /// <summary>
    /// Whether the click is further away than beside the hero, where the face of a foe beside him may be, and means
    /// that foe: the player goes on striking him, or can't have seen the red yet.
    /// </summary>
    static bool IsAtFace(RoomClick click) =>
        click.Cell?.StepsTo(click.Own) > 1
        && (ClickedBlow.StruckAgain(click) is not null || !Glance.Now.MayFlee(click.Own));

    static Grid? RefugeAt(RoomClick click) =>
        click.Cell is { } refuge && Refuge.IsAt(refuge, click.Own, Glance.Now) ? refuge : null;

    /// <summary>
    /// Whether the click is on the hero and not on a foe whose picture reaches into his cell. Such foes don't count
    /// while something is about to land on him.
    /// </summary>
    static bool IsOnHeroAlone(RoomClick click) =>
        click.Cell == click.Own && (Red.Endangers(click.Own) || SeenFoes.At(click.Seen) is null);

    /// <summary>
    /// Whether the click is on free floor into which only the head of an altar or a person reaches. In a fight the
    /// player wants to stand there. Nobody would be of use to him now.
    /// </summary>
    static bool IsFloorBehind(Grid? thing, RoomClick click) =>
        thing is { GridEntity: NamedFeature }
        && thing != click.Cell
        && click.Cell is { IsFree: true }
        && GameManager.Instance.CurrentRoom is { HasLivingEnemies: true };

    /// <summary>
    /// The clicked cell, or the gate whose arch was clicked on: it reaches far into the wall above and beside it.
    /// </summary>
    static Grid? GroundAt(RoomClick click)
    {
        const int Tallest = 2;
        const float Aside = 0.6f;
        if (click.Cell is { IsWalkable: true } floor)
            return floor;
        for (int below = 0; below <= Tallest; below++)
            foreach (float aside in (ReadOnlySpan<float>)[0, -Aside, Aside])
                if (GridRepository.Instance.CellAt(click.Seen + new Vector2(aside, -below)) is { IsDoorway: true } gate)
                    return gate;
        return click.Cell;
    }
}
