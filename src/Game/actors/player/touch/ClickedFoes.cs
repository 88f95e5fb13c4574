using System.Numerics;
using Engine;

/// <summary>
/// Knows which foe a click means. That can also be one who has just stepped aside or fallen, since the hand is slower.
/// A click on one who has fallen, or has just left the hero's side, leads nowhere, so that one blow too many doesn't
/// send the hero into the gap.
/// </summary>
sealed class ClickedFoes
{
    /// <summary>How far beside a foe a click still means it, in cells, since foes hop about.</summary>
    const float Rim = 0.15f;

    /// <summary>How far apart two clicks may lie and still be meant for the same foe, in cells.</summary>
    const float SamePlace = 0.75f;

    /// <summary>
    /// How long a click still means a foe that has fallen or moved on. This counts from the fall and not from the blow,
    /// since shots need time to get there.
    /// </summary>
    public const float GoneSeconds = GoneFoes.HandSeconds;

    /// <summary>The foe that was last seen under a click, and where in the world that click was.</summary>
    Ref<Enemy> _struck;
    Vector2 _struckAt;

    /// <summary>The foes that have just fallen, where each was seen, and when. One shot may fell several.</summary>
    readonly List<(Ref<Enemy> Foe, Area Look, Grid? Cell, double At)> _fallen = [];

    /// <summary>The foe that the last click meant; null if it meant anything else.</summary>
    Ref<Enemy>? _chosen;

    static Clock Clock => Game.Current.Clock;

    /// <summary>False once the room has no living foe any more.</summary>
    public static bool MayBeLeft => GameManager.Instance.CurrentRoom is not { HasLivingEnemies: false };

    /// <summary>
    /// The foe that the click means; null for none. It is remembered for the next click. One who has just left the
    /// hero's side counts as fallen.
    /// </summary>
    public Ref<Enemy>? Choose(RoomClick click)
    {
        if (!click.IsRepeated || !HasLeftSide(_chosen, click))
            _chosen = Find(click);
        return HasLeftSide(_chosen, click) ? default(Ref<Enemy>) : _chosen;
    }

    /// <summary>Call it when a click means no foe, even if one is seen there.</summary>
    public void ChooseNone() => _chosen = null;

    /// <summary>The foe beside the hero whom the last click meant, if this one is one more blow at him.</summary>
    public Enemy? StruckAgain(RoomClick click) =>
        click.IsRepeated
        && _chosen?.Now is { IsDie: false } chosen
        && PlayerController.SideOf(chosen, click.Hero) is not null
            ? chosen
            : null;

    public void RememberFallen(Enemy foe)
    {
        _fallen.RemoveAll(one => Clock.IsRealOver(one.At + GoneSeconds));
        Grid? cell = GridRepository.Instance.CellAt(foe.Object.Position);
        _fallen.Add((foe, foe.Renderer.Bounds, cell, Clock.RealTime));
    }

    /// <summary>
    /// The foe that is seen at that place in the world, or that has just left its cell. Foes are taller than their
    /// cells; of several it is the one whose middle is nearest.
    /// </summary>
    /// <param name="hero">The cell on which the hero stands; null leaves out those who have gone.</param>
    public static Enemy? At(Vector2 place, Grid? hero)
    {
        const int Near = 3;
        GridRepository cells = GridRepository.Instance;
        Grid? pointed = cells.CellAt(place);
        Enemy? found = null;
        float least = float.PositiveInfinity;
        // At the upper wall a tall foe reaches out of the room.
        foreach (Grid cell in new CellSquare(pointed ?? cells.CellAt(place - new Vector2(0, Near)), Near))
        {
            if (cell.GridEntity is not Enemy foe || !RoomController.IsEnemyValidCombatTarget(foe))
                continue;
            Area seen = foe.Renderer.Bounds;
            Vector2 middle = seen.Middle;
            // Whoever was seen there comes before a neighbour whose head reaches into that cell.
            if (pointed is not null && hero is not null && HasJustLeft(foe, pointed, hero))
                middle += Character.PlaceOf(pointed) - foe.Object.Position;
            else if (!Hits(seen, place))
                continue;
            float far = Vector2.Distance(place, middle);
            if (far < least)
                (found, least) = (foe, far);
        }
        return found;
    }

    /// <summary>
    /// The foe that is seen at that place in the world and stays there. One who hops away would turn the hero after
    /// him, away from the mouse.
    /// </summary>
    public static Enemy? StandingAt(Vector2 place) =>
        At(place, hero: null) is { MoveSystem.IsMoving: false } foe ? foe : null;

    /// <summary>
    /// Whether a click on that cell still means the foe that was there. On a cell to which the hero may want to get
    /// away, that is so only until the foe's step is over, or until the player can have seen that it has gone.
    /// </summary>
    static bool HasJustLeft(Enemy foe, Grid cell, Grid hero) =>
        foe.PrevGrid == cell && foe.MoveSystem.HasMovedWithin(MayBeFlight(hero, cell) ? 0 : GoneSeconds)
        || !Red.LiesOn(hero) && Game.Own<GoneFoes>().StoodOn(cell, foe);

    /// <summary>
    /// Whether the click was to strike a foe beside the hero, who isn't there any more. Nobody means to walk after him,
    /// maybe into his next blow, but out of the red any step may be a flight. A hand that goes on in its rhythm notices
    /// later that he has gone.
    /// </summary>
    static bool HasLeftSide(Ref<Enemy>? chosen, RoomClick click) =>
        chosen?.Now is { IsDie: false } foe
        && SideMeant(click) is { IsFree: true } side
        && !Red.LiesOn(click.Hero)
        && PlayerController.SideOf(foe, click.Hero) is null
        && Game.Own<GoneFoes>()
            .StoodOn(side, foe, isInRhythm: click.IsRepeated && !Game.Own<RestingHands>().HavePaused);

    /// <summary>
    /// The cell beside the hero whose foe the click was for; null for none. The mouse may rest where his face was,
    /// which reached into the cell above.
    /// </summary>
    static Grid? SideMeant(RoomClick click)
    {
        GridRepository cells = GridRepository.Instance;
        Grid? side = click.Cell;
        if (click.IsRepeated && side is not null && cells.GetManhattanDistance(click.Hero, side) != 1)
            side = cells.GetUnderGrid(side);
        return side is not null && cells.GetManhattanDistance(click.Hero, side) == 1 ? side : null;
    }

    Ref<Enemy>? Find(RoomClick click)
    {
        if (StruckAgain(click) is { } chosen)
            return chosen;
        // The mouse may also have followed a foe until now.
        if ((At(click.Seen, click.Hero) ?? At(click.Now, click.Hero)) is { } seen)
        {
            (_struck, _struckAt) = (seen, click.Seen);
            return seen;
        }
        // The foe of the last blows is gone, so this is one blow too many.
        if (MayBeLeft && Game.Own<HeroBlows>().IsStillStriking)
        {
            if (click.IsRepeated && _chosen is not null)
                return _chosen;
            // One who lives and is elsewhere by now isn't meant: the hero would run after him instead of getting away.
            bool isElsewhere =
                _struck.Now is { IsDie: false } struck && PlayerController.SideOf(struck, click.Hero) is null;
            if (!isElsewhere && Vector2.Distance(click.Seen, _struckAt) < SamePlace)
                return _struck;
        }
        return FallenAt(click);
    }

    Ref<Enemy>? FallenAt(RoomClick click)
    {
        Grid? pointed = click.Cell;
        // Once the last foe has fallen, a click where it stood is a step. But nobody means to go into lava, or to where
        // the fallen foe is about to burst.
        if (!MayBeLeft && (pointed is null || !pointed.IsTrapped && !Red.LiesOn(pointed)))
            return null;
        bool mayBeFlight = MayBeFlight(click.Hero, pointed);
        foreach ((Ref<Enemy> foe, Area look, Grid? cell, double fellAt) in _fallen)
            if (!Clock.IsRealOver(fellAt + GoneSeconds) && (pointed == cell || !mayBeFlight && Hits(look, click.Seen)))
                return foe;
        return null;
    }

    /// <summary>
    /// Whether a click there may be a step to get away: onto a safe cell beside the hero, such as the gap that a foe
    /// has left. While something is about to land on him it may be any cell beside him. Nobody flees into lava.
    /// </summary>
    static bool MayBeFlight(Grid hero, Grid? pointed) =>
        pointed is { IsTrapped: false }
        && GridRepository.Instance.GetManhattanDistance(hero, pointed) <= 1
        && (Red.LiesOn(hero) || !Red.LiesOn(pointed));

    static bool Hits(Area seen, Vector2 place) =>
        Vector2.Distance(place, Vector2.Clamp(place, seen.Least, seen.Most)) <= Rim;
}
