using System.Numerics;
using Engine;

/// <summary>The names that nobody here calls, and others may.</summary>
public sealed partial class TutorialBlockerUI
{
    public BlockerMode GetCurrentMode() => _mode;

    public bool IsShown => Object.IsOn;

    /// <summary>Dark but for a hole around that place.</summary>
    public void ShowWithFocus(Vector2 anchoredPosition, float? radius = null)
    {
        Show(BlockerMode.Masking, blocking: true);
        overlayController?.SetFocusPosition(anchoredPosition, radius);
    }

    public void ShowWithFocus(Box target, float? radius = null)
    {
        Show(BlockerMode.Masking, blocking: true);
        overlayController?.FocusOnUI(target, radius);
    }
}
