using Engine;

/// <summary>
/// Starts an animation at a random point, so that things side by side don't move in step. Nothing in this game uses it.
/// </summary>
public sealed class RandomAnimationStart : Component
{
    public required Animator anim;
    public required string animationStateName;

    protected override void Started() => anim.Play(animationStateName, Game.Of<IChance>().Part());
}
