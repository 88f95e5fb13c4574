using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// Watches a line of cells and shoots an arrow along it. A hero who steps there has half a second to get away.
/// </summary>
public sealed class TrapArrowWall : TrapLauncher
{
    const float SecondsBetweenLooks = 0.1f;

    public WallTrapDirection wallTrapDirection = WallTrapDirection.Left;
    public required Template arrowPrefab;

    /// <summary>How many cells it watches.</summary>
    public int detectionRange = 1;

    /// <summary>How far ahead of the wall the arrow appears, in cells.</summary>
    public float spawnOffset = 0.3f;

    /// <summary>The marks on the cells that it watches.</summary>
    public required TrapLane lane;

    double _nextLook;

    /// <summary>
    /// Wall directions have the same numbers as <see cref="Direction"/>. Any other number counts as left.
    /// </summary>
    public static Vector3 GetDirectionVector(WallTrapDirection dir) =>
        DirUtil.DirectionToVector3(
            dir is >= WallTrapDirection.Up and <= WallTrapDirection.Right ? (Direction)dir : Direction.Left
        );

    /// <summary>
    /// Whether the hero is on one of the watched cells. Things between him and the wall don't hide him.
    /// </summary>
    public bool CheckFrontGridEntity()
    {
        if (ThisGrid is not { } from)
            return false;
        Vector3 way = GetDirectionVector(wallTrapDirection);
        for (int i = 1; i <= detectionRange; i++)
            if (
                GridRepository.Instance.GetGridAt(from.x + (int)way.X * i, from.y + (int)way.Y * i) is
                { GridEntity: Player }
            )
                return true;
        return false;
    }

    protected override void Started() => lane.Lay(ThisGrid, GetDirectionVector(wallTrapDirection), detectionRange);

    protected override bool TryFindTarget()
    {
        if (!Clock.IsOver(_nextLook))
            return false;
        _nextLook = Clock.Time + SecondsBetweenLooks;
        return CheckFrontGridEntity();
    }

    protected override void ShowAim(bool isAiming)
    {
        base.ShowAim(isAiming);
        lane.Light(isAiming);
    }

    protected override void Shoot(RoomController room)
    {
        Vector3 way = GetDirectionVector(wallTrapDirection);
        Sfx.PlayAt(SfxId.World_Trap_Arrow_Fire, Object.Position + new Vector2(way.X, way.Y) * spawnOffset);
        Launch(arrowPrefab, way, spawnOffset, room);
    }
}

public enum WallTrapDirection
{
    Up = 0,
    Down = 1,
    Left = 2,
    Right = 3,
}
