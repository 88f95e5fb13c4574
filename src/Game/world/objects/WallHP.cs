/*
 * Shows the durability of the owner last given to Initialize, whose change event drives the pips.
 * Initialize drops the old subscription before taking a new one, and Destroyed passes null to end
 * it.
 */
using Engine;

/// <summary>Two pips over a damaged wall, one for each blow that it still takes.</summary>
public sealed class WallHP : Component
{
    public required Sprite hp1_Renderer,
        hp2_Renderer;
    public required Picture fullHPSprite,
        emptyHPSprite;

    GridFeature? _owner;

    public void Initialize(GridFeature? owner)
    {
        if (_owner is not null)
            _owner.OnDurabilityChanged -= UpdateHPVisuals;
        _owner = owner;
        if (owner is null)
            return;
        owner.OnDurabilityChanged += UpdateHPVisuals;
        // Hidden until the owner first reports a change.
        Object.IsOn = false;
    }

    protected override void Destroyed() => Initialize(null);

    void UpdateHPVisuals(int current, int max)
    {
        Object.IsOn = current < max;
        // With 1 of 2 left, this pip is full and the other empty.
        hp1_Renderer.picture = current >= 1 ? fullHPSprite : emptyHPSprite;
        hp2_Renderer.picture = current >= 2 ? fullHPSprite : emptyHPSprite;
    }
}
