using Engine;

/// <summary>
/// Chains that burst out of the ground side by side don't all look alike. It stands after its animator, which begins
/// anew first.
/// </summary>
public sealed class RandomChainRushAnimation : Component
{
    static readonly IReadOnlyList<string> _stateNames = ["Fx03", "ChainRush_Left", "ChainRush_Right"];

    /// <summary>Left out, the one on the same object.</summary>
    public Animator? animator;

    protected override void Enabled()
    {
        animator ??= Object.Need<Animator>();
        animator.Rebind();
        animator.Play(Game.Of<IChance>().Pick(_stateNames));
    }
}
