using System.Collections;
using Engine;

/// <summary>Comes up again where it has dived.</summary>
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
        // The enemy can be fought only when it is all there.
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
            if (!owner.IsDie)
                owner.Collider.IsOn = true;
        }
        machine.SetActionInProgress(false);
    }
}
