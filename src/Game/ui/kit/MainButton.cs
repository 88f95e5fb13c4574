using Engine;

/// <summary>The one main action of a screen, which keys and pads can press as well.</summary>
public sealed class MainButton : Component
{
    public bool IsInReach => Object.Get<Button>() is { IsInReach: true };

    public void Press() => Object.Get<Button>()?.Press();
}
