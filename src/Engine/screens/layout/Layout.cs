using System.Numerics;

namespace Engine;

/// <summary>Gives the children of its box their places. Switched off, they go back to their own.</summary>
public abstract class Layout : Component, IContent
{
    public Edges padding;
    public Vector2 spacing;

    /// <summary>Where the rows lie when there is room left.</summary>
    public Spot align = new(new(0.5f, 1), Vector2.Zero);

    private protected readonly List<Box> Members = [];

    public abstract Vector2 Preferred(float mostWidth);
    internal abstract void Place(in Area area);

    private protected void Collect()
    {
        Members.Clear();
        List<SceneObject> children = Object.ChildList;
        for (int i = 0; i < children.Count; i++)
            if (children[i].IsOn && children[i].Box is { ignoresLayout: false } member)
                Members.Add(member);
    }

    private protected Vector2 WithPadding(Vector2 inner) =>
        inner + new Vector2(padding.Left + padding.Right, padding.Top + padding.Bottom);
}
