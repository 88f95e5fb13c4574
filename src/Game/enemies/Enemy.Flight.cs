/*
 * Moves a kicked body cell by cell in one direction and lets it strike the enemies in its way. The
 * launch is stored when the death is announced, and Co_Fly later uses it for the path and passes
 * it to Strike for each hit. The cell where the flight ends becomes DieGrid, on which the rest of
 * the death sequence relies.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>A kick can send the body of a beaten enemy over the floor. It hits whom it flies over.</summary>
public partial class Enemy
{
    const float HectoKickTilesPerSecond = 7;
    const int HectoKickMaxPathTiles = 64;

    HectoKickLaunch? _launch;

    /// <summary>To be called while it is told that this enemy is about to die.</summary>
    public void BeginHectoKickLaunch(
        Player attacker,
        AttackData attackData,
        float damageRateMultiplier,
        Direction launchDirection
    ) => _launch = new(attacker, attackData, Math.Max(0, damageRateMultiplier), launchDirection);

    void FreezeInFall()
    {
        if (!Animator.HasState(DieAnimID))
            return;
        Animator.Play(DieAnimID);
        Animator.Speed = 0;
    }

    IEnumerator Co_Fly(HectoKickLaunch launch)
    {
        // Starts with the body itself, so that it never strikes itself. A large enemy covers
        // several cells, but is struck only on the first.
        List<Enemy> struck = [this];
        Grid? at = DieGrid ?? GridRepository.Instance.GetGridAt(RoomRngKeyUtility.ToGridPos(new(Object.Position, 0)));
        for (
            int step = 0;
            step < HectoKickMaxPathTiles
                && at is not null
                && Ahead(at, launch.Way) is { IsWalkable: true } next
                && next.GridEntity is null or Enemy { IsDie: false };
            step++
        )
        {
            // One cell takes 1/7 of a second, about 0.14. Linear easing keeps the speed even from
            // cell to cell.
            yield return Object.MoveTo(PlaceOf(next), 1 / HectoKickTilesPerSecond).With(Ease.Linear);
            if (next.GridEntity is Enemy other and not EnemyBoss && !struck.Contains(other))
                Strike(launch, other, struck);
            at = next;
        }
        DieGrid = at;
        // Must come before the wait: at speed 0 the death clip would never reach its end, and the
        // wait would not finish.
        Animator.Speed = 1;
        yield return WaitUntilDieAnimationFinished();
    }

    void Strike(HectoKickLaunch launch, Enemy other, List<Enemy> struck)
    {
        struck.Add(other);
        if (launch.Attacker is not { IsAlive: true, AttackSystem: { } attacks })
            return;
        // The modifier holds the difference from 1: a rate of 1.5 adds 0.5, and a rate of 1 needs
        // none.
        AttackModifier[] changed =
            Math.Abs(launch.Rate - 1) > 0.0001f ? [new(this, BonusType.PercentDamage, launch.Rate - 1)] : [];
        attacks.OnTargetHit(
            other.HealthSystem,
            launch.Attack,
            DirUtil.DirectionToVector3(launch.Way),
            new Vector3(other.Object.Position, 0),
            changed,
            hitWaveSerial: -1
        );
    }

    sealed record HectoKickLaunch(Player Attacker, AttackData Attack, float Rate, Direction Way);
}
