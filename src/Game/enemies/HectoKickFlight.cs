using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Some kicks send the body of a beaten enemy flying. It hits every enemy on its way.</summary>
/// <param name="rate">A multiple of the attack's damage.</param>
sealed class HectoKickFlight(Enemy body, Player attacker, AttackData attack, float rate, Direction way)
{
    const float TilesPerSecond = 7;
    const int MostTiles = 64;

    readonly List<Ref<Enemy>> _struck = [];

    /// <param name="landed">Called with the cell on which the body lands.</param>
    public IEnumerator Co_Fly(Grid? at, Action<Grid?> landed)
    {
        body.Shadow.Scale(Vector2.Zero);
        try
        {
            for (int step = 0; step < MostTiles && at is not null; step++)
            {
                if (Character.Ahead(at, way) is not { IsWalkable: true } next)
                    break;
                if (next.GridEntity is not (null or Enemy { IsDie: false }))
                    break;
                yield return body.Object.MoveTo(Character.PlaceOf(next), 1 / TilesPerSecond).With(Ease.Linear);
                if (next.GridEntity is Enemy other and not EnemyBoss && !_struck.Contains(other))
                    Strike(other);
                at = next;
            }
            landed(at);
        }
        finally
        {
            body.Shadow.Restore();
            body.Animator.Speed = 1;
        }
    }

    void Strike(Enemy other)
    {
        _struck.Add(other);
        if (!attacker.IsAlive)
            return;
        AttackModifier[] changed = Math.Abs(rate - 1) > 0.0001f ? [new(body, BonusType.PercentDamage, rate - 1)] : [];
        attacker.AttackSystem.OnTargetHit(
            other.HealthSystem,
            attack,
            DirUtil.DirectionToVector3(way),
            new Vector3(other.Object.Position, 0),
            changed
        );
    }
}
