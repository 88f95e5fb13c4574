using System.Numerics;
using Engine;

/// <summary>What a player sees of a room at one moment: who and what stands where, and where it is red.</summary>
sealed class SeenRoom
{
    readonly Dictionary<Grid, GridEntity> _standing = [];
    readonly HashSet<Grid> _red = [];
    readonly IReadOnlyList<Grid> _cells;

    /// <param name="cells">All cells of the room, row by row.</param>
    public SeenRoom(GameDriver driver, IReadOnlyList<Grid> cells)
    {
        _cells = cells;
        At = driver.Game.Clock.RealTime;
        View = driver.Game.Drawing.Camera?.Object.Position ?? default;
        foreach (DangerArea area in driver.FindAll<DangerArea>())
            if (GridRepository.Instance.CellAt(area.Object.Position) is { } cell)
                _red.Add(cell);
        foreach (Grid cell in cells)
            if (cell.GridEntity is { } entity && !IsSeenElsewhere(entity, cell))
            {
                _standing.Add(cell, entity);
                IsHeroInRed |= entity is Player && IsRed(cell);
                if (entity is Enemy foe && RoomController.IsEnemyValidCombatTarget(foe))
                    Foes[foe] = foe.Renderer.Bounds;
            }
    }

    /// <summary>In real time.</summary>
    public double At { get; }

    /// <summary>The place in the world at which the camera looked.</summary>
    public Vector2 View { get; }

    /// <summary>All living foes, and where in the world their pictures were.</summary>
    public Dictionary<Enemy, Area> Foes { get; } = [];

    public bool IsHeroInRed { get; }

    public bool IsRed(Grid cell) => _red.Contains(cell);

    /// <summary>Whether a step there looked possible, and harmless but for the red.</summary>
    public bool IsFree(Grid cell) => cell is { IsWalkable: true, IsTrapped: false } && On(cell) is null or Player;

    /// <summary>Whether a living foe was seen there, or something that one blow breaks.</summary>
    public bool IsTarget(Grid cell) => FoeOn(cell) is not null || On(cell) is Pot or Skull;

    public Enemy? FoeOn(Grid cell) => On(cell) is Enemy foe && Foes.ContainsKey(foe) ? foe : null;

    /// <summary>
    /// Draws the cells around that one in letters: the hero is an H, foes have the first letter of their kind, things
    /// are a #. Small letters and : stand in the red.
    /// </summary>
    public string[] Draw(Grid middle, int far) =>
        [
            .. _cells
                .Where(cell => Math.Abs(cell.x - middle.x) <= far && Math.Abs(cell.y - middle.y) <= far)
                .GroupBy(static cell => cell.y)
                .OrderByDescending(static row => row.Key)
                .Select(row => string.Concat(row.Select(Sign))),
        ];

    GridEntity? On(Grid cell) => _standing.GetValueOrDefault(cell);

    char Sign(Grid cell)
    {
        char sign = On(cell) switch
        {
            Player => 'H',
            Enemy foe => $"{foe.enemyType}"[0],
            null when cell.IsWalkable => IsRed(cell) ? ':' : '.',
            _ => '#',
        };
        return IsRed(cell) ? char.ToLowerInvariant(sign) : sign;
    }

    /// <summary>Whoever steps holds two cells, and is seen on the nearer one.</summary>
    static bool IsSeenElsewhere(GridEntity entity, Grid cell)
    {
        if (entity is not Character { IsLeavingGrid: true, ThisGrid: { } next, PrevGrid: { } old } body)
            return false;
        Vector2 place = body.Object.Position;
        bool isNearOld = Vector2.Distance(place, new(old.x, old.y)) < Vector2.Distance(place, new(next.x, next.y));
        return cell == (isNearOld ? next : old);
    }
}
