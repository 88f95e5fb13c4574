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

    protected override void Created() => animator ??= Object.Get<Animator>();

    protected override void Enabled()
    {
        if (animator is not { } chains)
            return;
        chains.Rebind();
        chains.Play(Game.Of<IChance>().Pick(_stateNames));
    }
}
