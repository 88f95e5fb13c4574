using System.Numerics;
using Engine;

/// <summary>Darkness with a round hole, through which one thing is seen.</summary>
public sealed class TutorialOverlayController : Component
{
    public required Box maskRect;
    public float defaultRadius = 150;

    public void Show() => Object.IsOn = true;

    public void Hide() => Object.IsOn = false;

    /// <param name="anchoredPosition">From the middle of the canvas.</param>
    public void SetFocusPosition(Vector2 anchoredPosition, float? radius = null)
    {
        maskRect.at = new(new(0.5f, 0.5f), anchoredPosition);
        float far = radius ?? defaultRadius;
        if (far > 0)
            maskRect.size = new(2 * far);
    }

    public void FocusOnUI(Box target, float? radius = null)
    {
        Game.Screens.Layout();
        SetFocusPosition(target.AreaOnCanvas.Middle - CanvasFit.Middle, radius);
    }
}
