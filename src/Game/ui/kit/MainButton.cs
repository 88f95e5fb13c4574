using Engine;

/// <summary>The one main action of a screen, which keys and pads can press as well.</summary>
public sealed class MainButton : Component
{
    public bool IsInReach => Object.Need<Button>().IsInReach;

    public void Press() => Object.Need<Button>().Press();
}
