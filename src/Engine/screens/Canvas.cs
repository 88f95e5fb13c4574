namespace Engine;

/// <summary>
/// A screen layer. Higher orders lie in front; a canvas inside another one with an order of its own leaves its place in
/// the tree.
/// </summary>
public sealed class Canvas : Component
{
    /// <summary>Up to 32767 for all that players see.</summary>
    public int order;

    /// <summary>
    /// Hides the canvas with all canvases inside, while everything on it goes on. Only elements that work hidden can
    /// still be pressed.
    /// </summary>
    public bool isHidden;

    internal Box Box => field ??= Object.Need<Box>();

    protected override void Created() => Object.UseRealTimeUnlessTold();

    protected override void Enabled() => Game.Screens.Add(this);

    protected override void Disabled() => Game.Screens.Remove(this);
}
