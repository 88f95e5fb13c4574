using System.Collections;
using Engine;

/// <summary>Comes back on the cell where it disappeared.</summary>
public class AppearAction : ActionSO
{
    public float shadowAppearTime = 1,
        delayTime = 0.5f;

    public override void EnterAction(StateMachine machine) =>
        machine.RunAction(Co_Appear(machine, machine.Enemy, machine.blackBoard));

    protected virtual Grid? ResolveAppearGrid(StateMachine machine, Grid? disappearGrid) => disappearGrid;

    IEnumerator Co_Appear(StateMachine machine, Enemy owner, AIBlackboard known)
    {
        owner.ComeBack(ResolveAppearGrid(machine, known.disappearGrid));
        known.disappearGrid = null;
        owner.LookAtCharacter(known.nearEenmyCharacter);
        // It can only be fought once it has appeared completely.
        owner.Collider.IsOn = false;
        try
        {
            owner.Shadow.Scale(0, 1, shadowAppearTime, Ease.OutCubic);
            float seconds = shadowAppearTime;
            if (owner.Animator.HasState(CharacterAnimID.Appear))
            {
                owner.Animator.Play(CharacterAnimID.Appear);
                seconds = Math.Max(seconds, owner.Animator.Length);
            }
            yield return Wait.Seconds(seconds + delayTime);
        }
        finally
        {
            owner.Shadow.Restore();
            if (!owner.IsDie)
                owner.Collider.IsOn = true;
        }
        machine.SetActionInProgress(false);
    }
}
