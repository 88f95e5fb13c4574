using System.Collections;
using Engine;

/// <summary>Comes up again where it has dived.</summary>
public class AppearAction : ActionSO
{
    public float shadowAppearTime = 1,
        delayTime = 0.5f;

    public override void EnterAction(StateMachine machine)
    {
        if (machine is { Owner: Enemy owner, blackBoard: { } known })
            machine.RunAction(Co_Appear(machine, owner, known));
    }

    protected virtual Grid? ResolveAppearGrid(StateMachine machine, Grid? disappearGrid) => disappearGrid;

    IEnumerator Co_Appear(StateMachine machine, Enemy owner, AIBlackboard known)
    {
        owner.ComeBack(ResolveAppearGrid(machine, known.disappearGrid));
        known.disappearGrid = null;
        owner.LookAtCharacter(known.nearEenmyCharacter);
        // It can be fought only when it is all there.
        if (owner.Collider is { } body)
            body.IsOn = false;
        try
        {
            owner.ShrinkShadow(0, 1, shadowAppearTime, Ease.OutCubic);
            float seconds = shadowAppearTime;
            if (owner.Animator is { } animator && animator.HasState(CharacterAnimID.Appear))
            {
                animator.Play(CharacterAnimID.Appear);
                seconds = Math.Max(seconds, animator.Length);
            }
            yield return Wait.Seconds(seconds + delayTime);
        }
        finally
        {
            if (owner is { IsDie: false, Collider: { } back })
                back.IsOn = true;
        }
        machine.SetActionInProgress(false);
    }
}
