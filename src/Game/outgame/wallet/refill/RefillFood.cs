using Engine;

/// <summary>
/// One of the foods in the refill popup: its picture, how much satiety it gives, how much of it is left, and the button
/// to eat it. A wheel covers the button while the game waits for the server.
/// </summary>
public sealed class RefillFood : Component
{
    const float Dark = 0.4f;

    public required Image food;
    public required Text gain,
        left;
    public required Button take;

    /// <summary>The text on that button.</summary>
    public required Box label;

    readonly WaitingWheel _wheel = new();
    double _waitsSince = double.PositiveInfinity;

    /// <summary>Shows the food darkened if there is none left.</summary>
    public void ShowStock(bool isThere) => food.tint = food.tint.WithAlpha(isThere ? 1 : Dark);

    public void ShowWaiting(bool isWaiting) => _waitsSince = isWaiting ? Clock.RealTime : double.PositiveInfinity;

    protected override void LateUpdate() => _wheel.Show(_waitsSince, take.Object, label);
}
