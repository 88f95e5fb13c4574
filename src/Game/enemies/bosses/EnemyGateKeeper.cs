/*
 * Follows one attack of the boss with a run of further strikes. At that attack's first timing,
 * OnAttackTiming starts Co_Repeat, which looks for the nearest target again before each strike and
 * picks the row or column through it at random. One field holds the routine, so a new trigger or
 * his death ends the run in progress.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A boss with an attack after which chains burst out of the ground several times, along the row or column of his
/// target.
/// </summary>
public sealed class EnemyGateKeeper : EnemyBoss
{
    public required AttackData triggerAttack,
        repeatedAttack;
    public required LaserLineTargetingModule chains;
    public int repeatCount = 5;
    public float repeatInterval = 1;
    public bool fireImmediately = true;

    Routine? _repeating;

    public override void OnAttackTiming()
    {
        bool isTrigger = AttackInHand == triggerAttack;
        base.OnAttackTiming();
        if (!isTrigger || attackTimingIndex != 1)
            return;
        _repeating?.Stop();
        _repeating = Run(Co_Repeat());
    }

    protected override void HandleDeath()
    {
        _repeating?.Stop();
        base.HandleDeath();
    }

    IEnumerator Co_Repeat()
    {
        for (int fired = 0; fired < repeatCount; fired++)
        {
            // With the default values the strikes come at 0, 1, 2, 3 and 4 seconds, or at 1 to 5
            // seconds if fireImmediately is off.
            if (fired > 0 || !fireImmediately)
                yield return Wait.Seconds(repeatInterval);
            // A strike that finds no target is skipped but still counts, so the run doesn't get
            // longer.
            if (chains.FindNearestEnemyCenterGrids(this, 1) is not [var middle])
                continue;
            PlayBossPatternSfx("GateKeeper.ChainRush.repeatedFire");
            List<Vector3> line = chains.BuildLinePositions(middle, horizontal: Game.Of<IChance>().Next(0, 2) == 0);
            AttackSystem.GenerateAttack(repeatedAttack, this, targetingResult: new(line));
        }
    }
}
