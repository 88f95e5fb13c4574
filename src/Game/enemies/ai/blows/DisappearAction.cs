using System.Collections;
using Engine;

/// <summary>Dives away. What follows brings it back.</summary>
public sealed class DisappearAction : ActionSO
{
    public float shadowDisappearTime,
        delayTime;

    public override void EnterAction(StateMachine machine)
    {
        if (machine is not { Owner: Enemy owner, blackBoard: { } known })
            return;
        known.disappearGrid = owner.ThisGrid;
        machine.RunAction(Co_Disappear(machine, owner));
    }

    IEnumerator Co_Disappear(StateMachine machine, Enemy owner)
    {
        owner.Vanish();
        owner.ShrinkShadow(1, 0, shadowDisappearTime, Ease.InCubic);
        if (owner.Animator is { } animator && animator.HasState(CharacterAnimID.Disappear))
        {
            animator.Play(CharacterAnimID.Disappear);
            yield return Wait.Seconds(animator.Length + delayTime);
        }
        machine.SetActionInProgress(false);
    }
}
