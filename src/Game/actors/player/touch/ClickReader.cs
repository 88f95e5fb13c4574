using System.Numerics;
using Engine;

/// <summary>
/// Finds out what a click into the room means. It can be, in this order: a step out of danger, a blow at a foe or at
/// the wall that the hero is already breaking, a thing to use, or a cell to walk to. Fights are quicker than hands. So
/// a click means what the player saw a moment ago, and one more click with a mouse that hasn't moved means the same foe
/// or wall as the one before.
/// </summary>
sealed class ClickReader
{
    /// <summary>How high the hero's chest is, in cells. A press that is held charges from there to the mouse.</summary>
    const float Chest = 0.3f;

    /// <summary>How far the mouse moves in a hand that tries to keep still, in canvas units.</summary>
    const float Trembles = 12;

    /// <summary>How long it takes from seeing something to clicking on it.</summary>
    const float HandSeconds = 0.2f;

    readonly ClickedFoes _foes = new();

    /// <summary>Where the camera was during the last <see cref="HandSeconds"/>, the oldest view first.</summary>
    readonly Queue<(double At, Vector2 Place)> _views = new();

    /// <summary>Where the last click was, on the canvas.</summary>
    Vector2 _lastClick;

    /// <summary>The cell of the wall that the last click meant; null if it meant anything else.</summary>
    Grid? _wall;

    /// <summary>
    /// The cell to which the last click led the hero out of the red, and when, in real time; null if it was no flight.
    /// </summary>
    (Grid Refuge, double At)? _flight;

    /// <summary>When the last wall fell, in real time.</summary>
    double _openedAt = double.NegativeInfinity;

    static Clock Clock => Game.Current.Clock;

    public void RememberFallen(Enemy foe) => _foes.RememberFallen(foe);

    public void RememberOpenedWall() => _openedAt = Clock.RealTime;

    /// <summary>
    /// Whether the last click meant a wall on that cell that has just fallen. One blow too many shall not lead into the
    /// gap.
    /// </summary>
    public bool IsGone(Grid goal) =>
        goal == _wall && goal.GridEntity is not Wall && !Clock.IsRealOver(_openedAt + ClickedFoes.GoneSeconds);

    /// <summary>Call it in each step.</summary>
    public void RememberView(Camera camera)
    {
        _views.Enqueue((Clock.RealTime, camera.Object.Position));
        while (Clock.IsRealOver(_views.Peek().At + HandSeconds))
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
        bool isRepeated = Vector2.Distance(place, _lastClick) < Trembles;
        _lastClick = place;
        if (!isRepeated)
            Game.Own<RestingHands>().LookUp();
        Vector2 now = camera.ToWorld(place);
        RoomClick click = AsSeen(new(now, now, cell, isRepeated), camera, hero);
        ClickMeaning? meaning = MeaningOf(click, hero);
        if (meaning is { Goal: var goal } && goal != _wall)
            _wall = goal.GridEntity is Wall ? goal : null;
        return meaning;
    }

    /// <summary>
    /// The cell onto which a click there would lead the hero out of danger; null for none. Where nothing was about to
    /// land on him when the player decided, there is none.
    /// </summary>
    /// <param name="place">On the canvas.</param>
    /// <param name="cell">On which the hero stands.</param>
    public Grid? FindRefuge(Vector2 place, Camera camera, Player hero, Grid cell)
    {
        if (!Red.MayBeAnswered(cell, Clock.Time))
            return null;
        Vector2 now = camera.ToWorld(place);
        return ClickedRefuge(AsSeen(new(now, now, cell, IsRepeated: false), camera, hero));
    }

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
    RoomClick AsSeen(RoomClick click, Camera camera, Player hero)
    {
        if (!ClickedFoes.MayBeLeft || !_views.TryPeek(out (double At, Vector2 Place) view))
            return click;
        RoomClick seen = click with { Seen = click.Now + view.Place - camera.Object.Position };
        // A player who clicks beside the hero wants him to step there, even if the hero was seen there a moment ago.
        // Only the second half of a double click still means the cell to which he is already on his way.
        bool isSecondHalf = click.IsRepeated && hero.MoveSystem.IsMoving;
        return IsOnHeroAlone(seen) && !isSecondHalf ? click : seen;
    }

    ClickMeaning? MeaningOf(RoomClick click, Player hero)
    {
        if (FlightOf(click, hero) is { } refuge)
        {
            _foes.ChooseNone();
            // A short click leads past a foe who is seen there, but a press that is held charges at that foe.
            bool isPastFoe = GridRepository.Instance.GetManhattanDistance(click.Hero, refuge) > 1;
            Grid? charged = isPastFoe ? ClickedFoes.At(click.Seen, click.Hero)?.ThisGrid : null;
            return new(refuge, null, Aim(click.Hero, charged ?? refuge, click.Seen, hero));
        }

        Ref<Enemy>? foe = _foes.Choose(click);
        Grid? struck = (foe?.Now is { } stands ? PlayerController.SideOf(stands, click.Hero) ?? stands.ThisGrid : null)
            ?? (click.IsRepeated ? WallInReach(click.Hero, hero) : null);
        if (struck is not null)
            return new(struck, foe, Aim(click.Hero, struck, click.Seen, hero));

        Grid? thing = SeenThings.At(click.Seen);
        if (IsFloorBehind(thing, click))
            thing = null;
        if (thing is null)
            SeenThings.SceneryAt(click.Seen)?.Knock();
        return (thing ?? GroundAt(click)) is { } goal ? new(goal, foe, FromChest(click.Seen, hero)) : null;
    }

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
        click.Cell == click.Hero && (Red.LiesOn(click.Hero) || ClickedFoes.At(click.Seen, click.Hero) is null);

    /// <summary>
    /// The wall that the last click meant, or else the one of which the player was told that it bars the way; null if
    /// it isn't beside the hero. It may have fallen by now: then this is one blow too many.
    /// </summary>
    Grid? WallInReach(Grid cell, Player hero)
    {
        Grid? wall = _wall ?? hero.thisController.Bar;
        return wall is not null && GridRepository.Instance.GetManhattanDistance(cell, wall) == 1 ? wall : null;
    }

    /// <summary>
    /// The cell onto which the click leads the hero out of the red, whatever picture covers that cell; null if it is no
    /// flight. A flight that wasn't meant costs a blow, but a blow that wasn't meant costs health.
    /// </summary>
    Grid? FlightOf(RoomClick click, Player hero)
    {
        // An impatient hand clicks twice. The second click would be a blow at a foe who is seen there, back in the red.
        bool mayBeSecondHalf = click.IsRepeated && hero.MoveSystem.IsMoving;
        if (mayBeSecondHalf && _flight is var (fled, at) && !Clock.IsRealOver(at + GoneFoes.HandSeconds))
            return fled;
        Grid? refuge = Red.LiesOn(click.Hero) && !IsAtFace(click) ? ClickedRefuge(click) : null;
        _flight = refuge is null ? null : (refuge, Clock.RealTime);
        return refuge;
    }

    /// <summary>
    /// Whether the click is further away than beside the hero, where the face of a foe beside him may be, and means
    /// that foe: the player goes on striking him, or can't have seen the red yet.
    /// </summary>
    bool IsAtFace(RoomClick click) =>
        click.Cell is { } pointed
        && GridRepository.Instance.GetManhattanDistance(click.Hero, pointed) > 1
        && (_foes.StruckAgain(click) is not null || !PlayerController.MayFlee(click.Hero, Clock.RealTime));

    /// <summary>
    /// The clicked cell, if a hero on whom something is about to land would be safe there, and it is one or two steps
    /// away; else null.
    /// </summary>
    static Grid? ClickedRefuge(RoomClick click) =>
        click.Cell is { IsFree: true } refuge
        && !Red.LiesOn(refuge)
        && (GridRepository.Instance.GetManhattanDistance(click.Hero, refuge) == 1 || IsTwoStepsAway(refuge, click.Hero))
            ? refuge
            : null;

    static bool IsTwoStepsAway(Grid goal, Grid cell)
    {
        GridRepository cells = GridRepository.Instance;
        foreach (Vector2Int side in Grid.Sides)
            if (
                cells.GetGridAt(cell.pos + side) is { IsFree: true } beside
                && cells.GetManhattanDistance(beside, goal) == 1
            )
                return true;
        return false;
    }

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
