using System.Diagnostics.CodeAnalysis;

/// <summary>
/// The use of an area attack that was answered last, so that each is answered once for every cell that it hits.
/// </summary>
/// <param name="own">The answer. Its own hits begin nothing.</param>
public sealed class LastWave(Player hero, AttackData own)
{
    /// <summary>A tenth of one, and a little for what the clock's steps don't hit exactly.</summary>
    const float Seconds = 0.1001f;

    AttackData? _attack;
    Vector2Int _cell;
    double _time = double.NegativeInfinity;

    /// <summary>True for the first hit of a wave on an enemy. It is remembered then, whatever comes of it.</summary>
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
