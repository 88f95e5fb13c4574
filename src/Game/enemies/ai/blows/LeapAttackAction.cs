using System.Collections;
using Engine;

/// <summary>
/// Leaps out of sight and lands on its target. Its shadow appears first and marks the place, which then stays the same.
/// </summary>
public sealed class LeapAttackAction : AttackAction
{
    public float riseSeconds = 0.3f;

    /// <summary>How high it leaps, in cells: beyond the upper edge of the screen.</summary>
    public float height = 20;

    public override void EnterAction(StateMachine machine)
    {
        if (Begin(machine) is { } attack)
            machine.RunAction(Co_Leap(machine, machine.Enemy, attack));
        else
            machine.SetActionInProgress(false);
    }

    IEnumerator Co_Leap(StateMachine machine, Enemy owner, AttackData attack)
    {
        bool isOnItsWay = false;
        try
        {
            owner.TryPlayMoveSound();
            owner.Vanish();
            owner.Shadow.Scale(1, 0, riseSeconds, Ease.OutQuad);
            Clock clock = owner.Game.Clock;
            for (double start = clock.Time; !clock.IsOver(start + riseSeconds); )
            {
                owner.LiftSprite(height * Ease.InQuad.At((float)(clock.Time - start) / riseSeconds));
                yield return null;
            }
            // Uses the target's current cell, not the one where it was when the leap began.
            if (machine.blackBoard.nearEenmyCharacter?.ThisGrid is { } below && owner.FindLanding(below) is { } landing)
            {
                owner.Shadow.Scale(0, 1, attack.warningSeconds, Ease.OutQuad);
                isOnItsWay = owner.PerformAttackFrom(
                    landing,
                    attack,
                    onAttackStart: null,
                    onAttackComplete: () =>
                    {
                        owner.ComeBack(landing);
                        Rest(machine);
                    },
                    height: height
                );
            }
        }
        finally
        {
            if (!isOnItsWay)
            {
                owner.LiftSprite(0);
                owner.ComeBack();
            }
        }
        if (!isOnItsWay)
            machine.SetActionInProgress(false);
    }
}
