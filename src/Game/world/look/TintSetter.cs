using Engine;

/// <summary>Gives the pictures of a thing another colour. Nothing in this game uses it.</summary>
public sealed class TintSetter : Component
{
    public Color tint = Color.White;
    public bool includeChildren = true;

    /// <summary>The sprites to tint. When none are named, all below this object are tinted.</summary>
    public Sprite[] targetRenderers = [];

    public void Apply()
    {
        List<Sprite> renderers = [.. targetRenderers];
        if (renderers.Count == 0 && includeChildren)
            Object.GetAllInChildren(renderers, alsoInactive: true);
        else if (renderers.Count == 0)
            renderers.AddRange(Object.Components.OfType<Sprite>());
        foreach (Sprite renderer in renderers)
            if (renderer.IsAlive)
                renderer.dye = tint;
    }

    protected override void Created() => Apply();
}
