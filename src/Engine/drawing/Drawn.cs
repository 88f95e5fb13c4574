namespace Engine;

/// <summary>
/// Anything that is seen in the world. Higher orders lie in front; equal ones keep the order of the tree.
/// </summary>
public abstract class Drawn : Component
{
    /// <summary>For things on cells: 10000 - 10 × row - kind, so lower rows cover higher ones.</summary>
    public int order;

    public Color tint = Color.White;

    /// <summary>Counted through the tree, from the top.</summary>
    internal int TreePlace { get; set; }

    /// <summary>Where the list of all that is drawn holds it.</summary>
    internal int ListPlace { get; set; }

    protected override void Enabled() => Game.Drawing.Add(this);

    protected override void Disabled() => Game.Drawing.Remove(this);

    /// <summary>Adds its sprites. Runs for every picture, so it allocates nothing.</summary>
    public abstract void Draw(SpriteList into, in View view);
}
