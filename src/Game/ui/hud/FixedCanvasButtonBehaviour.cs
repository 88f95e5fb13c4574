using Engine;

/// <summary>A button of the camp, whose dot says that there is something new here.</summary>
public sealed class FixedCanvasButtonBehaviour : Component
{
    public required Button button;

    /// <summary>The red dot. Some have none.</summary>
    public SceneObject? pin;

    public Button Button => button;
    public bool IsPinVisible => pin is { IsOn: true };

    public void SetPinVisible(bool visible) => pin?.IsOn = visible;
}
