using Engine;

/// <summary>A button of the camp with a red dot that says: there is something new here.</summary>
public sealed class FixedCanvasButtonBehaviour : Component
{
    public Button? button;
    public SceneObject? pin;

    public Button? Button => button;
    public bool IsPinVisible => pin is { IsAlive: true, IsOn: true };

    public void SetPinVisible(bool visible)
    {
        if (pin is not { IsAlive: true })
            pin = Object.Find("Pin");
        if (pin is { } dot)
            dot.IsOn = visible;
    }

    protected override void Created()
    {
        button ??= Object.GetInChildren<Button>(alsoInactive: true);
        pin ??= Object.Find("Pin");
    }
}
