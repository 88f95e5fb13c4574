using Engine;

/// <summary>Takes a flag back when the state that it led to is entered.</summary>
public sealed class ParameterRefresh : StateBehaviour
{
    public required string parameter;

    public override void Entered(Animator animator, AnimatorState state) => animator.SetBool(parameter, false);
}
