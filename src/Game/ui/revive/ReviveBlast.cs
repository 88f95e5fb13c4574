/*
 * Strikes the enemies in a square of cells around a revived hero, 5 by 5 for a radius of 2. Strike
 * finds the middle cell, works out one damage for all, and passes it to the health of those that
 * are alive and hittable. Towards gives the direction of the blow.
 */
using System.Numerics;

/// <summary>The blast around a hero who rises again, which strikes all enemies near him.</summary>
public static class ReviveBlast
{
    public const float RESURRECTION_AREA_DAMAGE_RATE = 3;

    /// <summary>In cells, on both axes.</summary>
    public const int RESURRECTION_AREA_GRID_RADIUS = 2;

    public static void Strike(Player hero)
    {
        GridRepository cells = GridRepository.Instance;
        // The hero's own cell comes first, then the one at his position. With neither, nothing is
        // struck.
        if ((hero.ThisGrid ?? cells.GetGridAt(hero.Vector3Pos)) is not { } middle)
            return;
        // An attack of 12.4 gives 37.2, rounded to 37. The least is 1.
        int damage = Math.Max(1, (int)MathF.Round(hero.AttackDamage * RESURRECTION_AREA_DAMAGE_RATE));
        // An enemy found in more than one cell is hurt once, as Add returns false the second time.
        var struck = new HashSet<Enemy>();
        for (int x = middle.x - RESURRECTION_AREA_GRID_RADIUS; x <= middle.x + RESURRECTION_AREA_GRID_RADIUS; x++)
        for (int y = middle.y - RESURRECTION_AREA_GRID_RADIUS; y <= middle.y + RESURRECTION_AREA_GRID_RADIUS; y++)
            if (
                cells.GetGridAt(x, y)?.GridEntity
                    is Enemy { IsDie: false, HealthSystem: { IsHittable: true } health } foe
                && struck.Add(foe)
            )
                health.TakeDamage(
                    new()
                    {
                        DamageAmount = damage,
                        Attacker = hero.Object,
                        Target = foe,
                        HitPoint = foe.Vector3Pos,
                        IncomingDirection = Towards(foe.Vector3Pos - hero.Vector3Pos),
                        AttackCenterPosition = middle.vector3Pos,
                        IsAreaCenterHit = foe.ThisGrid == middle,
                    }
                );
    }

    /// <summary>
    /// Closer than 0.01 there is no usable direction, and normalizing a zero vector would give NaN.
    /// </summary>
    static Vector3 Towards(Vector3 way) => way.LengthSquared() < 0.0001f ? Vector3.UnitX : Vector3.Normalize(way);
}
