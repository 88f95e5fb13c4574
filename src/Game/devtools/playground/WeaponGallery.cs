/*
 * Sets an unkillable hero in the middle of a walled room and keeps one foe pacing in each lane.
 * Started builds the walls, the hero and the first foes. Bring puts a foe into its lane's slot of
 * _walkers, and Update moves whoever stands there. A death sends the lane back to Bring after a
 * pause, so slots are refilled and their number stays that of the lanes.
 */
using Engine;

/// <summary>
/// A room for trying weapons: foes walk to and fro around a hero whom nothing hurts, and for each that falls another
/// comes.
/// </summary>
public sealed class WeaponGallery : Component
{
    const int Columns = 9,
        Rows = 11;
    const float SecondsToNext = 1;

    /// <summary>Where each foe begins to walk, and which way. Their lanes surround the hero.</summary>
    static readonly IReadOnlyList<(int X, int Y, Direction Way)> _lanes =
    [
        (2, 8, Direction.Right),
        (7, 4, Direction.Up),
        (6, 2, Direction.Left),
        (1, 6, Direction.Down),
        (5, 9, Direction.Right),
        (2, 1, Direction.Right),
    ];

    public required Template hero,
        wall;
    public required Template[] foes;
    public required CameraController camera;
    public required RoomLook look;

    readonly Ref<Enemy>[] _walkers = new Ref<Enemy>[_lanes.Count];

    protected override void Created()
    {
        look.Lay(Columns, Rows);
        camera.Stage = look.Stage;
    }

    protected override void Started()
    {
        // Whole-number division gives the middle cell: 9 / 2 = 4 and 11 / 2 = 5.
        Grid start = GridRepository.Instance.GetGridAt(Columns / 2, Rows / 2)!; // The scene has a floor of this size.
        GameManager.Instance.CurrentRoom = Object.Add<RoomController>();
        // Both loops go one cell beyond the floor on each side, and only that outer ring, such as
        // (-1, 0) or (9, 11), gets a wall.
        for (int x = -1; x <= Columns; x++)
        for (int y = -1; y <= Rows; y++)
            if (x < 0 || y < 0 || x == Columns || y == Rows)
                wall.Copy(Object, new(x, y));
        Player made = GalleryHeroes.Bring(hero, Object, start);
        made.HealthSystem.SetCheatImmortal(true);
        camera.PrepareFollowTargetImmediate(made.Object);
        for (int lane = 0; lane < _lanes.Count; lane++)
            Bring(lane);
    }

    protected override void Update()
    {
        for (int lane = 0; lane < _walkers.Length; lane++)
            if (_walkers[lane].Now is { IsDie: false } walker && walker.IsActionEnable())
                Walk(walker);
    }

    /// <summary>
    /// Goes one cell ahead or, if that is missing or taken, only turns round; the step back waits
    /// for a later Update.
    /// </summary>
    static void Walk(Enemy walker)
    {
        if (
            GridRepository.Instance.GetGridInDirection(walker.ThisGrid, walker.Direction) is { } next
            && next.IsOccupiable(walker)
        )
            walker.PerformMoveAction(next);
        else
            walker.Direction = Character.GetOppositeDirection(walker.Direction);
    }

    void Bring(int lane)
    {
        (int x, int y, Direction way) = _lanes[lane];
        Grid? cell = GridQuery.GetAvailableGridAround(GridRepository.Instance.GetGridAt(x, y), 2);
        // With fewer templates than lanes they repeat: of four, lane 5 takes number 1. If no foe
        // could be made, the lane tries again after the pause.
        if (GalleryFoes.Bring(foes[lane % foes.Length], cell, countsTowardsClear: false) is not { } foe)
        {
            After(SecondsToNext, () => Bring(lane));
            return;
        }
        foe.SetAIEnabled(false);
        foe.Direction = way;
        _walkers[lane] = foe;
        foe.HealthSystem.OnDied += Replace;

        void Replace()
        {
            foe.HealthSystem.OnDied -= Replace;
            After(SecondsToNext, () => Bring(lane));
        }
    }
}
