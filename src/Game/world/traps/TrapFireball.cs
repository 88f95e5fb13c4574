using System.Numerics;
using Engine;

/// <summary>Shoots fireballs to all four sides at once, at regular intervals.</summary>
public sealed class TrapFireball : TrapLauncher
{
    const float MouthInCells = 0.5f;

    static readonly IReadOnlyList<Vector3> _ways = [Vector3.UnitY, -Vector3.UnitY, -Vector3.UnitX, Vector3.UnitX];

    public required Template fireballPrefab;

    protected override float SecondsBeforeAim => waitTime;

    protected override void Shoot(RoomController room)
    {
        foreach (Vector3 way in _ways)
            Launch(fireballPrefab, way, MouthInCells, room);
    }
}
