using System.Numerics;
using Engine;

/// <summary>Members that only code outside of this game uses.</summary>
public sealed partial class TutorialBlockerUI
{
    public BlockerMode GetCurrentMode() => _mode;

    public bool IsShown => Object.IsOn;

    /// <summary>Darkens the screen, except for a hole around this place.</summary>
    public void ShowWithFocus(Vector2 anchoredPosition, float? radius = null)
    {
        Show(BlockerMode.Masking, blocking: true);
        overlayController.SetFocusPosition(anchoredPosition, radius);
    }

    public void ShowWithFocus(Box target, float? radius = null)
    {
        Show(BlockerMode.Masking, blocking: true);
        overlayController.FocusOnUI(target, radius);
    }
}
