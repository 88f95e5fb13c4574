using Engine;

/// <summary>Shows how many rolls a stone has had, of those that it needs for the next rarity.</summary>
public sealed class StoneProgress : Component
{
    const float Seconds = 0.3f;

    public required Image filling;
    public required Text number;

    /// <param name="glides">The bar fills up slowly instead of jumping.</param>
    public void Set(int count, int threshold, bool glides = false)
    {
        threshold = Math.Max(1, threshold);
        number.Show("stone.refine_count", count, threshold);
        float to = Math.Clamp(count / (float)threshold, 0, 1);
        Game.Tweens.Kill(filling);
        if (glides && IsActive && to > filling.filled)
            Game.Tweens.ValueTo(filling, () => filling.filled, part => filling.filled = part, to, Seconds);
        else
            filling.filled = to;
    }
}
