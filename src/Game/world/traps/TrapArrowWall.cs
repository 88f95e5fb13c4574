using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// Watches a line of cells and shoots an arrow along it. A hero who steps there has a little more than half a second to
/// get away.
/// </summary>
public sealed class TrapArrowWall : TrapLauncher
{
    public WallTrapDirection wallTrapDirection = WallTrapDirection.Left;
    public required Template arrowPrefab;

    /// <summary>How many cells it watches.</summary>
    public int detectionRange = 1;

    /// <summary>How far ahead of the wall the arrow appears, in cells.</summary>
    public float spawnOffset = 0.3f;

    /// <summary>The marks on the cells that it watches.</summary>
    public required TrapLane lane;

    IReadOnlyList<Vector3>? _ways;

    protected override float NoticeSeconds => 0.1f;
    protected override Template Projectile => arrowPrefab;
    protected override float CellsAhead => spawnOffset;
    protected override IReadOnlyList<Vector3> Ways => _ways ??= [GetDirectionVector(wallTrapDirection)];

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

    protected override bool TryFindTarget() => CheckFrontGridEntity();

    protected override void ShowAim(bool isAiming)
    {
        base.ShowAim(isAiming);
        lane.Light(isAiming);
    }

    protected override void Shoot(RoomController room)
    {
        Sfx.PlayAt(SfxId.World_Trap_Arrow_Fire, Object.Position + new Vector2(Ways[0].X, Ways[0].Y) * spawnOffset);
        base.Shoot(room);
    }
}

public enum WallTrapDirection
{
    Up = 0,
    Down = 1,
    Left = 2,
    Right = 3,
}
