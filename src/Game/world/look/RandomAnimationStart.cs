using Engine;

/// <summary>
/// Starts an animation somewhere in its middle, so that things side by side don't move as one. Nothing here has it.
/// </summary>
public sealed class RandomAnimationStart : Component
{
    public required Animator anim;
    public required string animationStateName;

    protected override void Started() => anim.Play(animationStateName, Game.Of<IChance>().Part());
}
