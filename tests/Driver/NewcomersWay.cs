using Engine;

/// <summary>
/// Leads a <see cref="Newcomer"/> cell by cell: to what he is shown, around people, and never onto red.
/// </summary>
sealed class NewcomersWay(GameDriver driver, Random chance)
{
    static readonly (Key Key, Vector2Int Side)[] _ways =
    [
        (Key.A, new(-1, 0)),
        (Key.D, new(1, 0)),
        (Key.S, new(0, -1)),
        (Key.W, new(0, 1)),
    ];

    readonly Dictionary<Grid, Grid?> _from = [];
    readonly Queue<Grid> _open = new();
    readonly List<DangerArea> _red = [];

    GameManager Play => driver.Find<GameManager>();

    public void Walk()
    {
        if (Play.ActivePlayer is not { IsDie: false, ThisGrid: { } cell })
            return;
        _red.Clear();
        driver.Game.Tree.Root.GetAllInChildren(_red);
        if (IsRed(cell) && WayAside(cell) is { } aside)
        {
            driver.Press(aside);
            return;
        }
        Grid? goal = Goal();
        // He has arrived, and waits for what happens.
        if (goal == cell)
            return;
        (Key key, Vector2Int side) =
            goal is not null && StepTo(cell, goal) is { } next
                ? Array.Find(_ways, way => cell.pos + way.Side == next.pos)
                : _ways[chance.Next(_ways.Length)];
        // He waits before a red cell.
        if (GridRepository.Instance.GetGridAt(cell.pos + side) is not { } ahead || !IsRed(ahead))
            driver.Press(key);
    }

    /// <summary>Foes first, then what he is shown, and at last whatever the room has for him.</summary>
    public Grid? Goal() =>
        Play.CurrentRoom is { } room
            ? Nearest(room.SpawnedEnemies.Where(static foe => !foe.IsDie)) ?? CellOf(Shown() ?? NextIn(room))
            : null;

    /// <summary>A key that leads off the red; null when he is shut in.</summary>
    Key? WayAside(Grid cell)
    {
        foreach ((Key key, Vector2Int side) in _ways)
            if (
                GridRepository.Instance.GetGridAt(cell.pos + side)
                    is { GridTile: not null, GridEntity: null, IsWalkable: true } free
                && !IsRed(free)
            )
                return key;
        return null;
    }

    /// <summary>Whether the cell is about to be struck. To see that is the first thing he has learnt.</summary>
    bool IsRed(Grid cell) => _red.Exists(area => CellOf(area.Object) == cell);

    /// <summary>What arrows point at, or else the farthest light on the floor.</summary>
    SceneObject? Shown()
    {
        if (
            Play.ActivePlayer?.exitDirectionGuide is { } arrows
            && (arrows.blessingPointer.Target ?? arrows.elevatorPointer.Target) is { } target
        )
            return target;
        var lights = new List<FloorGuideEffect>();
        driver.Game.Tree.Root.GetAllInChildren(lights);
        return lights.MaxBy(static light => light.Object.Position.Y)?.Object;
    }

    /// <summary>Hazel after his first death, the fire of a new camp, an altar, and then the way out.</summary>
    static SceneObject? NextIn(RoomController room)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.IsDeathTutorialDone && room.Object.GetInChildren<Npc_Hazel>() is { } keeper)
            return keeper.Object;
        if (
            save is { CurrentStage: StageType.Camp, IsCampBonfireInteractCompleted: false }
            && room.Object.GetInChildren<CampFire>() is { } fire
        )
            return fire.Object;
        return AltarIn(room)?.Object ?? room.portals.Find(static way => way.IsActive)?.Object;
    }

    static BlessingAltarController? AltarIn(RoomController room)
    {
        var altars = new List<BlessingAltarController>();
        room.Object.GetAllInChildren(altars);
        return altars
            .Where(static altar => altar.HasDirectionGuideTarget)
            .MinBy(static altar => altar.Object.Position.Y);
    }

    Grid? Nearest(IEnumerable<Enemy> foes) =>
        Play.ActivePlayer?.ThisGrid is not { } own
            ? null
            : foes.Select(static foe => foe.ThisGrid)
                .OfType<Grid>()
                .MinBy(at => Math.Abs(at.x - own.x) + Math.Abs(at.y - own.y));

    static Grid? CellOf(SceneObject? thing) => thing is null ? null : GridRepository.Instance.CellAt(thing.Position);

    /// <summary>The next cell on the shortest way; null when there is none.</summary>
    Grid? StepTo(Grid from, Grid goal)
    {
        // Spreads from where he is. Each cell remembers the one from which it was reached.
        _from.Clear();
        _open.Clear();
        _open.Enqueue(from);
        _from[from] = null;
        while (_open.TryDequeue(out Grid? at) && at != goal)
            foreach (Vector2Int side in Grid.Sides)
                if (
                    GridRepository.Instance.GetGridAt(at.pos + side) is { GridTile: not null } next
                    && (next == goal || IsPassable(next))
                    && _from.TryAdd(next, at)
                )
                    _open.Enqueue(next);
        if (!_from.ContainsKey(goal))
            return null;
        // Back from the goal, to the cell that was reached first.
        Grid step = goal;
        while (_from[step] is { } before && before != from)
            step = before;
        return step;
    }

    /// <summary>He goes around people and altars, and through pots and cracked walls.</summary>
    static bool IsPassable(Grid cell) =>
        cell.IsWalkable
        && cell.GridEntity
            is null
                or Enemy
                or GridFeature { FeatureBreakType: not (BreakType.UnBreakable or BreakType.Interact) };
}
