using Engine;

/// <summary>One way to eat: the food, what it gives, how much of it is left, and its button.</summary>
public sealed class RefillFood : Component
{
    const float Dark = 0.4f;

    public required Image food;
    public required Text gain, left;
    public required Button take;

    protected override void LateUpdate() => food.tint = food.tint.WithAlpha(take.isPressable ? 1 : Dark);
}
