using Engine;

/// <summary>
/// A food on a card: its picture, how much satiety it gives, how much of it is left, and the button to eat it. A wheel
/// covers the button while the game waits for the server.
/// </summary>
public abstract class RefillCard : RefillFood
{
    const float Dark = 0.4f;

    public required Text gain;
    public required Button take;

    /// <summary>The text on that button.</summary>
    public required Text label;

    readonly WaitingWheel _wheel = new();
    double _waitsSince = double.PositiveInfinity;

    public override IReadOnlyList<Button> Buttons => [take];

    /// <summary>The text that says how much is left.</summary>
    protected virtual string LeftText => "refill.owned";

    public override void ShowWaiting(bool isWaiting) =>
        _waitsSince = isWaiting ? Clock.RealTime : double.PositiveInfinity;

    protected override void ShowLeft()
    {
        gain.Show("refill.gain", Gives);
        left.Show(LeftText, AnimatedCurrencyDisplay.FormatNumber(Left));
        food.tint = food.tint.WithAlpha(Left > 0 ? 1 : Dark);
    }

    protected override void LateUpdate() => _wheel.Show(_waitsSince, take.Object, label.Object.Need<Box>());
}
