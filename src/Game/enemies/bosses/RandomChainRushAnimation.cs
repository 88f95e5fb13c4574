using Engine;

/// <summary>
/// Plays a random animation, so that chains next to each other don't all look alike. In the template it must come after
/// the animator, which resets itself when it is switched on.
/// </summary>
public sealed class RandomChainRushAnimation : Component
{
    static readonly IReadOnlyList<string> _stateNames = ["Fx03", "ChainRush_Left", "ChainRush_Right"];

    /// <summary>Optional. By default the one on the same object.</summary>
    public Animator? animator;

    protected override void Enabled()
    {
        animator ??= Object.Need<Animator>();
        animator.Rebind();
        animator.Play(Game.Of<IChance>().Pick(_stateNames));
    }
}
