/*
 * Runs one endless routine that plays a character's moves in a fixed order, with pauses between
 * them. Each round ends with a forced death, and the next begins by putting the character back on
 * its home cell if it stands on none. The home cell is read once at the start, so the character
 * must already be placed by then.
 */
using System.Collections;
using Engine;

/// <summary>
/// Shows over and over how a character moves: it walks, dashes, jumps, is pushed, teleports, strikes and dies.
/// </summary>
public sealed class PlaygroundDummy : Character
{
    const float Rest = 0.4f;

    // As short as those of enemies.
    protected override float HitBlinkDurationOnDamaged => 0.04f;
    protected override float HitBlinkIntervalOnDamaged => 0.04f;

    protected override void Started() => Run(Co_Show());

    IEnumerator Co_Show()
    {
        Grid home = ThisGrid!; // The playground has put it on a cell.
        GridRepository cells = GridRepository.Instance;
        while (true)
        {
            // Tries again every 0.4 seconds for as long as Initialize returns false. In the first
            // round the cell is set, so Initialize isn't called.
            while (ThisGrid is null && !Initialize(home))
                yield return Wait.Seconds(Rest);
            Object.NeedInChildren<HpBarBehaviour>().Initialize(HealthSystem);
            yield return Wait.Seconds(Rest);
            // Two steps right, then two left, which leads back to the start if no step is blocked.
            // At the edge there is no next cell, and it only turns.
            for (int step = 1; step <= 4; step++)
            {
                Direction = step <= 2 ? Direction.Right : Direction.Left;
                if (cells.GetGridInDirection(ThisGrid, Direction) is { } next)
                    PerformMoveAction(next);
                // The next step is asked for only once the character can act again.
                yield return Wait.Until(IsActionEnable);
            }
            Direction = Direction.Right;
            PerformDashAction(Direction, 3, 3);
            yield return Wait.Seconds(Rest * 2);
            if (cells.GetLeftGrid(ThisGrid) is { } behind)
                MoveSystem.PushMoveTo(behind);
            HealthSystem.TakeDamage(new DamageInfo { DamageAmount = 30 });
            yield return Wait.Seconds(Rest * 2);
            PerformJumpAction(cells.GetLeftGrid(ThisGrid), 0.5f, 1);
            yield return Wait.Seconds(Rest * 2);
            ChangeOutLineColorForEnemy(new Color(0, 0, 0), Color.Parse("#ff3b52"), Rest, restore: true);
            yield return Wait.Seconds(Rest);
            Animate(AttackAnimID, true);
            yield return Wait.Seconds(Rest);
            Animate(AttackAnimID, false);
            // Brings it home from wherever the dash, push and jump have left it, so that it dies
            // there.
            PerformTeleportAction(home);
            yield return Wait.Seconds(Rest * 2);
            HealthSystem.ForceKill();
            yield return Wait.Seconds(Rest * 3);
        }
    }
}
