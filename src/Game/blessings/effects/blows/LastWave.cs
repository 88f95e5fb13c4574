using System.Numerics;
using Engine;

/// <summary>The use of an area attack that was answered last, so that each is answered once for every cell that it hits.</summary>
public sealed class LastWave(Player hero)
{
    const float Seconds = 0.1001f;

    AttackData? _attack;
    Vector2Int _cell;
    double _time = double.NegativeInfinity;

    /// <summary>True for the first hit of a wave. It is remembered then, whatever comes of it.</summary>
    public bool Begins(IDamageable target, in DamageInfo hit)
    {
        Vector2Int cell = target.Object.GetInParents<GridEntity>()?.ThisGrid?.pos ?? RoomRngKeyUtility.ToGridPos(hit.HitPoint);
        if (hero.Clock.Time - _time <= Seconds && hit.AttackData == _attack && cell == _cell) return false;
        (_attack, _cell, _time) = (hit.AttackData, cell, hero.Clock.Time);
        return true;
    }
}
