using System.Numerics;
using Engine;

/// <summary>Gives a pad the size, place and strength that the player wants.</summary>
public sealed class ControllerAppearance : Component
{
    /// <summary>What grows.</summary>
    public required Box layout;

    /// <summary>What is moved aside.</summary>
    public required Box controllerRect;
    public required Group opacityGroup;

    /// <summary>There is no playing without seeing it.</summary>
    public bool isNeeded;

    Vector2 _originalScale;

    public void Apply()
    {
        layout.Object.LocalScale = _originalScale * new Vector2(ControllerAppearanceSettings.Width, ControllerAppearanceSettings.Height);
        controllerRect.Shift = new(ControllerAppearanceSettings.HorizontalOffset, 0);
        opacityGroup.alpha = isNeeded && ControllerAppearanceSettings.Opacity <= 0 ? ControllerAppearanceSettings.DefaultOpacity : ControllerAppearanceSettings.Opacity;
    }

    protected override void Created() => _originalScale = layout.Object.LocalScale;

    protected override void Enabled()
    {
        ControllerAppearanceSettings.Changed += Apply;
        Apply();
    }

    protected override void Disabled() => ControllerAppearanceSettings.Changed -= Apply;
}
