using Engine;

/// <summary>The one main action of a screen, which keys and pads can press as well.</summary>
public sealed class MainButton : Component
{
    /// <summary>A finger could press it: nothing lies in front, and it isn't locked.</summary>
    public bool IsInReach =>
        Object.Get<Button>() is { CanBePressed: true } && Object.Get<Box>() is { } box && Game.Screens.Under(box.AreaOnCanvas.Middle)?.GetInParents<MainButton>() == this;

    public void Press() => Object.Get<Button>()?.Press();
}
