using System.Collections;
using Engine;

/// <summary>Makes the enemy vanish. A later action brings it back.</summary>
public sealed class DisappearAction : ActionSO
{
    public float shadowDisappearTime,
        delayTime;

    public override void EnterAction(StateMachine machine)
    {
        machine.blackBoard.disappearGrid = machine.Enemy.ThisGrid;
        machine.RunAction(Co_Disappear(machine, machine.Enemy));
    }

    IEnumerator Co_Disappear(StateMachine machine, Enemy owner)
    {
        owner.Vanish();
        owner.Shadow.Scale(1, 0, shadowDisappearTime, Ease.InCubic);
        if (owner.Animator.HasState(CharacterAnimID.Disappear))
        {
            owner.Animator.Play(CharacterAnimID.Disappear);
            yield return Wait.Seconds(owner.Animator.Length + delayTime);
        }
        machine.SetActionInProgress(false);
    }
}
