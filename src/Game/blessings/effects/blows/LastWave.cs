using System.Diagnostics.CodeAnalysis;

/// <summary>
/// Lets effects answer an area attack only once for each cell that it hits, although it may hit several times there.
/// Remembers the cell that was answered last.
/// </summary>
/// <param name="own">The attack that the effect answers with. Its hits aren't answered.</param>
public sealed class LastWave(Player hero, AttackData own)
{
    /// <summary>
    /// Hits in the same tenth of a second belong together. The little more is for the steps of the clock.
    /// </summary>
    const float Seconds = 0.1001f;

    AttackData? _attack;
    Vector2Int _cell;
    double _time = double.NegativeInfinity;

    /// <summary>
    /// True for the first hit on an enemy's cell. Later hits count as the same, even if the effect did nothing.
    /// </summary>
    public bool TryBegin([NotNullWhen(true)] IDamageable? target, in DamageInfo hit)
    {
        if (hit.AttackData == own || target is not { Faction: Faction.Enemy })
            return false;
        Vector2Int cell = target.Object.Need<GridEntity>().ThisGrid?.pos ?? RoomRngKeyUtility.ToGridPos(hit.HitPoint);
        if (hero.Clock.Time - _time <= Seconds && hit.AttackData == _attack && cell == _cell)
            return false;
        _attack = hit.AttackData;
        _cell = cell;
        _time = hero.Clock.Time;
        return true;
    }
}
