using System.Numerics;

namespace Engine;

/// <summary>A line through points of the world: a beam, a rope, a path.</summary>
public sealed class Lines : Drawn
{
    /// <summary>In cells.</summary>
    public float width = 0.1f;
    public bool additive;
    public List<Vector2> Points { get; } = [];

    public override void Draw(SpriteList into, in View view)
    {
        for (int i = 1; i < Points.Count; i++)
            into.Add(
                SpriteRecord.Line(
                    view.ToList(Points[i - 1]),
                    view.ToList(Points[i]),
                    width * view.UnitsPerCell,
                    tint
                ) with
                {
                    Additive = additive ? byte.MaxValue : (byte)0,
                }
            );
    }
}
