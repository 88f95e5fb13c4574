using System.Numerics;
using Engine;

/// <summary>Gives a pad the size, place and strength that the player wants.</summary>
public sealed class ControllerAppearance : Component
{
    /// <summary>The part that takes the size that the player wants.</summary>
    public required Box layout;

    /// <summary>The part that is moved aside.</summary>
    public required Box controllerRect;
    public required Group opacityGroup;

    /// <summary>The ground behind the pad, which goes with it when the player wants none at all.</summary>
    public Box? beds;

    /// <summary>Nobody could play without seeing this pad, so it never vanishes.</summary>
    public bool isNeeded;

    /// <summary>How large it is now, as a part of the size that the player wants.</summary>
    float _part = 1;

    Vector2 _originalScale;
    Area _window;

    /// <summary>How far the pad really is moved aside, in canvas units.</summary>
    public float MovedAside => controllerRect.Shift.X;

    public void ShowPart(float part)
    {
        if (part == _part)
            return;
        _part = part;
        Apply();
    }

    public void Apply()
    {
        layout.Object.LocalScale =
            _originalScale
            * _part
            * new Vector2(ControllerAppearanceSettings.Width, ControllerAppearanceSettings.Height);
        opacityGroup.alpha =
            isNeeded && ControllerAppearanceSettings.Opacity <= 0
                ? ControllerAppearanceSettings.DefaultOpacity
                : ControllerAppearanceSettings.Opacity;
        beds?.Object.IsOn = ControllerAppearanceSettings.Opacity > 0;
        Place();
    }

    protected override void Created() => _originalScale = layout.Object.LocalScale;

    protected override void Enabled()
    {
        ControllerAppearanceSettings.Changed += Apply;
        Apply();
    }

    /// <summary>In another window it may have more room, or less.</summary>
    protected override void LateUpdate()
    {
        if (Game.Screens.Window != _window)
            Place();
    }

    protected override void Disabled() => ControllerAppearanceSettings.Changed -= Apply;

    /// <summary>
    /// Moves the pad as far aside as the player wants, but never out of the window. A wider window may show it further
    /// aside.
    /// </summary>
    void Place()
    {
        _window = Game.Screens.Window;
        controllerRect.Shift = default;
        layout.LayoutNow();
        Area keys = layout.AreaOnCanvas;
        // The keys lie in another box, which may be scaled.
        float unit = controllerRect.Object.Parent!.ToWorld.M11;
        float left = (_window.Least.X - keys.Least.X) / unit,
            right = (_window.Most.X - keys.Most.X) / unit;
        controllerRect.Shift = new(
            Math.Clamp(ControllerAppearanceSettings.HorizontalOffset, Math.Min(left, 0), Math.Max(right, 0)),
            0
        );
    }
}
