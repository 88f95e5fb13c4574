using System.Numerics;
using Engine;

/// <summary>Chooses where an attack or an effect lands. Shared by all that name it, so it stores nothing.</summary>
public abstract class BaseTargetingModule : ContentRecord, IChecked
{
    public TargettingDirection targettingDirection;

    /// <summary>Null when there is nothing to aim at.</summary>
    public abstract TargetingResult? FindTargets(TargetingContext context);

    public virtual void Check(ContentCheck check) { }

    /// <summary>The cell on which it stands; null if it is gone or stands on none.</summary>
    protected static Grid? CellOf(SceneObject? thing) => EntityOf(thing)?.ThisGrid;

    protected static GridEntity? EntityOf(SceneObject? thing) =>
        thing is { IsAlive: true } ? thing.Get<GridEntity>() : null;

    /// <summary>The cell at an offset, which either counts on the map or turns with the given direction.</summary>
    protected Grid? CellAt(Grid middle, Vector2Int offset, Direction facing) =>
        targettingDirection == TargettingDirection.Local
            ? GridQuery.GetLocalDirectionalGrid(middle, offset, facing)
            : CellAt(middle, offset);

    protected static Grid? CellAt(Grid middle, Vector2Int offset) =>
        GridRepository.Instance.GetGridAt(middle.pos + offset);

    protected static void Add(List<Vector3> places, Grid? cell)
    {
        if (cell is not null)
            places.Add(cell.vector3Pos);
    }

    protected static TargetingResult? ResultOf(List<Vector3> places) => places.Count > 0 ? new(places) : null;

    protected static TargetingResult? ResultOf(List<Grid> cells) =>
        ResultOf(cells.ConvertAll(static cell => cell.vector3Pos));
}

public enum TargettingDirection
{
    /// <summary>Offsets count up and to the right on the map.</summary>
    World = 0,

    /// <summary>Offsets are given for somebody who looks up, and turn with him.</summary>
    Local = 1,
}
