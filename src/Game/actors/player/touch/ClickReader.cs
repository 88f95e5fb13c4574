using System.Numerics;
using Engine;

/// <summary>
/// Finds out what a click into the room means. It can be, in this order: a step out of danger, a blow at a foe or at
/// the wall that the hero is already breaking, a thing to use, or a cell to walk to. Fights are quicker than hands. So
/// a click means what the player saw a moment ago, and one more click with a mouse that hasn't moved means the same as
/// the one before.
/// </summary>
sealed class ClickReader
{
    /// <summary>How high the hero's chest is, in cells. A press that is held charges from there to the mouse.</summary>
    const float Chest = 0.3f;

    /// <summary>How far the mouse moves in a hand that tries to keep still, in canvas units.</summary>
    const float Trembles = 12;

    /// <summary>How long a hand takes to follow the view.</summary>
    const float ViewSeconds = 0.2f;

    /// <summary>
    /// A hand that goes on clicking at one place notices only after two or three clicks that its foe has gone from there.
    /// </summary>
    const float RhythmSeconds = 0.95f;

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
    /// <param name="cell">On which the hero stands.</param>
    public ClickMeaning? Read(Vector2 place, Camera camera, Player hero, Grid cell)
    {
        if (Vector2.Distance(place, _place) >= Trembles)
        {
            Game.Own<RestingHands>().LookUp();
            _last = null;
        }
        _place = place;
        // An impatient hand clicks twice, and means one step.
        if (
            _last is ({ Foe: null } step, var at)
            && hero.MoveSystem.IsMoving
            && SeenFoes.MayBeLeft
            && !Clock.IsRealOver(at + Sight.HandSeconds)
        )
            return step;
        ClickMeaning? meaning = MeaningOf(AsSeen(place, camera, cell), hero);
        _last = meaning is { } found ? (found, Clock.RealTime) : null;
        return meaning;
    }

    /// <summary>
    /// The cell onto which a click there would lead the hero out of danger; null for none. Where nothing was about to
    /// land on him when the player decided, there is none.
    /// </summary>
    /// <param name="place">On the canvas.</param>
    /// <param name="cell">On which the hero stands.</param>
    public Grid? FindRefuge(Vector2 place, Camera camera, Grid cell) =>
        Red.HasLainOn(cell, Clock.RealTime - Sight.HandSeconds) ? ClickedRefuge(AsSeen(place, camera, cell)) : null;

    /// <summary>
    /// The way in which a press that is held charges: at the foe, or else from the hero's chest to the mouse. Zero on
    /// the hero himself.
    /// </summary>
    /// <param name="foe">The cell of the foe who is under the mouse; null for none.</param>
    /// <param name="seen">Where the mouse is, in the world.</param>
    /// <param name="cell">On which the hero stands.</param>
    public static Vector2 AimAt(Grid? foe, Vector2 seen, Player hero, Grid cell) =>
        foe is not null ? Aim(cell, foe, seen, hero)
        : GridRepository.Instance.CellAt(seen) == cell ? Vector2.Zero
        : FromChest(seen, hero);

    /// <summary>
    /// The click at the place that the player saw when deciding to click. That only matters while there are foes: then
    /// the view moves in fits and starts, whereas on a calm walk it glides, and the hand goes with it.
    /// </summary>
    RoomClick AsSeen(Vector2 place, Camera camera, Grid cell)
    {
        Vector2 now = camera.ToWorld(place);
        RoomClick click = new(now, now, cell);
        if (!SeenFoes.MayBeLeft || !_views.TryPeek(out (double At, Vector2 Place) view))
            return click;
        RoomClick seen = click with { Seen = now + view.Place - camera.Object.Position };
        // A player who clicks beside the hero wants him to step there, even if the hero was seen there a moment ago.
        return IsOnHeroAlone(seen) ? click : seen;
    }

    ClickMeaning? MeaningOf(RoomClick click, Player hero)
    {
        if (FlightOf(click) is { } refuge)
        {
            // A short click leads past a foe who is seen there, but a press that is held charges at that foe.
            bool isPastFoe = refuge.StepsTo(click.Hero) > 1;
            Grid? charged = isPastFoe ? SeenFoes.At(click.Seen)?.ThisGrid : null;
            return new(refuge, null, Aim(click.Hero, charged ?? refuge, click.Seen, hero));
        }

        if (BlowOf(click, hero) is { } blow)
            return blow;
        Grid? thing = SeenThings.At(click.Seen);
        if (IsFloorBehind(thing, click))
            thing = null;
        if (thing is null)
            SeenThings.SceneryAt(click.Seen)?.Knock();
        return (thing ?? GroundAt(click)) is { } goal ? new(goal, null, FromChest(click.Seen, hero)) : null;
    }

    /// <summary>
    /// The foe or the wall that the click means; null for none. If it has just gone, this is one blow too many, and it
    /// leads nowhere.
    /// </summary>
    ClickMeaning? BlowOf(RoomClick click, Player hero)
    {
        Enemy? foe = StruckAgain(click);
        if (foe is null && FindGone(click) is { } gone)
        {
            foe = FollowedFrom(gone.Cell, gone.Foe.Now, click.Hero);
            if (foe is null && !MayBeStep(gone.Cell, click.Hero))
                return ClickMeaning.Nowhere(gone.Cell, FromChest(click.Seen, hero));
        }
        if (foe is null && _last is { Meaning: { HasOpened: true } opened } && !Game.Own<RestingHands>().HavePaused)
            return ClickMeaning.Nowhere(opened.Goal, FromChest(click.Seen, hero));
        // The mouse may also have followed a foe until now.
        foe ??= SeenFoes.At(click.Seen) ?? SeenFoes.At(click.Now);
        Grid? struck = foe is null ? WallInReach(click.Hero, hero) : Errand.SideOf(foe, click.Hero) ?? foe.ThisGrid;
        return struck is null
            ? null
            : new(struck, foe is null ? null : new(foe), Aim(click.Hero, struck, click.Seen, hero));
    }

    /// <summary>The foe beside the hero whom the last click meant, if this one is one more blow at him.</summary>
    Enemy? StruckAgain(RoomClick click) =>
        _last?.Meaning.Foe?.Now is { IsDie: false } foe && Errand.SideOf(foe, click.Hero) is not null ? foe : null;

    /// <summary>
    /// The foe whom the player has just seen there, and who has gone since. One who steps away is seen on his old cell
    /// for longer, but the gap that he leaves beside the hero may be a way out.
    /// </summary>
    GoneFoe? FindGone(RoomClick click)
    {
        const float StepSeconds = 0.4f;
        // A mouse that rests means the cell that was struck, though it may be on the face of who stood there.
        Grid? cell =
            _last is { Meaning: { Foe: not null, Goal: var struck } } && struck.StepsTo(click.Hero) == 1
                ? struck
                : click.Cell;
        bool isGap = cell is { IsTrapped: false } && cell.StepsTo(click.Hero) == 1,
            isInRhythm = _last is not null && !Game.Own<RestingHands>().HavePaused;
        double since = Clock.RealTime - (isInRhythm ? RhythmSeconds : Sight.HandSeconds) - (isGap ? 0 : StepSeconds);
        return Game.Own<Sight>()
            .FindGone(since, one => (one.Cell == cell || one.HasFallen && SeenFoes.Covers(one.Look, click.Seen))
                // Whoever has come instead is meant.
                && (one.Cell.GridEntity is not Enemy other || other == one.Foe.Now));
    }

    /// <summary>
    /// The foe who has left that cell, if the hero shall still strike him. Nobody means to walk after one who has left
    /// his side, maybe into the next blow.
    /// </summary>
    static Enemy? FollowedFrom(Grid cell, Enemy? foe, Grid hero) =>
        foe is { IsDie: false } && (cell.StepsTo(hero) > 1 || Errand.SideOf(foe, hero) is not null) ? foe : null;

    /// <summary>
    /// Whether a click where a foe has gone from can be meant as a step: out of the red, and where no foe is left. But
    /// nobody means to go into lava, or to where the fallen foe is about to burst.
    /// </summary>
    static bool MayBeStep(Grid cell, Grid hero) =>
        Red.LiesOn(hero) || !SeenFoes.MayBeLeft && !cell.IsTrapped && !Red.LiesOn(cell);

    /// <summary>
    /// Whether the click is on free floor into which only the head of an altar or a person reaches. In a fight the
    /// player wants to stand there. Nobody would be of use to him now.
    /// </summary>
    static bool IsFloorBehind(Grid? thing, RoomClick click) =>
        thing is { GridEntity: NamedFeature }
        && thing != click.Cell
        && click.Cell is { IsFree: true }
        && GameManager.Instance.CurrentRoom is { HasLivingEnemies: true };

    /// <summary>The way from cell to cell. Of the two ways to a diagonal one, the mouse chooses.</summary>
    static Vector2 Aim(Grid from, Grid to, Vector2 seen, Player hero)
    {
        Vector2 way = new(to.x - from.x, to.y - from.y);
        return MathF.Abs(way.X) == MathF.Abs(way.Y) ? FromChest(seen, hero) : way;
    }

    static Vector2 FromChest(Vector2 seen, Player hero) => seen - hero.Object.Position - new Vector2(0, Chest);

    /// <summary>
    /// Whether the click is on the hero and not on a foe whose picture reaches into his cell. Such foes don't count
    /// while something is about to land on him.
    /// </summary>
    static bool IsOnHeroAlone(RoomClick click) =>
        click.Cell == click.Hero && (Red.LiesOn(click.Hero) || SeenFoes.At(click.Seen) is null);

    /// <summary>
    /// The cell of the wall that the last click meant, or else of the one of which the player was told that it bars the
    /// way; null if it isn't beside the hero. Each blow shakes the view, so a second click might miss it.
    /// </summary>
    Grid? WallInReach(Grid cell, Player hero) =>
        _last is var (meaning, _)
        && (meaning.Wall is null ? hero.thisController.Errands.Barrier.Cell : meaning.Goal) is { } wall
        && wall.StepsTo(cell) == 1
            ? wall
            : null;

    /// <summary>
    /// The cell onto which the click leads the hero out of the red, whatever picture covers that cell; null if it is no
    /// flight. A flight that wasn't meant costs a blow, but a blow that wasn't meant costs health.
    /// </summary>
    Grid? FlightOf(RoomClick click) => Red.LiesOn(click.Hero) && !IsAtFace(click) ? ClickedRefuge(click) : null;

    /// <summary>
    /// Whether the click is further away than beside the hero, where the face of a foe beside him may be, and means
    /// that foe: the player goes on striking him, or can't have seen the red yet.
    /// </summary>
    bool IsAtFace(RoomClick click) =>
        click.Cell?.StepsTo(click.Hero) > 1
        && (StruckAgain(click) is not null || !Flight.MayBeMeant(click.Hero, Clock.RealTime));

    static Grid? ClickedRefuge(RoomClick click) =>
        click.Cell is { IsFree: true } refuge && !Red.LiesOn(refuge) && Flight.IsNear(refuge, click.Hero)
            ? refuge
            : null;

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
