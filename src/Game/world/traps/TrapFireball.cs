/*
 * Only sets timing, projectile and directions for the inherited firing loop; TryFindTarget keeps
 * its default, so shots need no hero in line.
 */
using System.Numerics;
using Engine;

/// <summary>Shoots fireballs to all four sides at once, at regular intervals.</summary>
public sealed class TrapFireball : TrapLauncher
{
    static readonly IReadOnlyList<Vector3> _ways = [Vector3.UnitY, -Vector3.UnitY, -Vector3.UnitX, Vector3.UnitX];

    public required Template fireballPrefab;

    /// <summary>
    /// With waitTime 2, the first shot comes after about 1 + 2 + 0.5 = 3.5 seconds of fighting.
    /// </summary>
    protected override float SecondsBeforeAim => waitTime;
    protected override float NoticeSeconds => 0.4f;
    protected override Template Projectile => fireballPrefab;
    protected override float CellsAhead => 0.5f;
    protected override IReadOnlyList<Vector3> Ways => _ways;
}
