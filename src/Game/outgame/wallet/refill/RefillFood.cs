using Engine;

/// <summary>
/// One way to eat: the food, what it gives, how much is left of it, and its button. The wheel lies over that while the
/// server thinks.
/// </summary>
public sealed class RefillFood : Component
{
    const float Dark = 0.4f;

    public required Image food;
    public required Text gain,
        left;
    public required Button take;

    /// <summary>The words on that button.</summary>
    public required Box label;

    readonly WaitingWheel _wheel = new();
    double _waitsSince = double.PositiveInfinity;

    public bool IsThere
    {
        set => food.tint = food.tint.WithAlpha(value ? 1 : Dark);
    }
    public bool IsWaiting
    {
        set => _waitsSince = value ? Clock.RealTime : double.PositiveInfinity;
    }

    protected override void LateUpdate() => _wheel.Show(_waitsSince, take.Object, label);
}
