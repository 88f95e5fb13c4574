using System.Numerics;
using Engine;

/// <summary>
/// How the storm around an ice mage looks: a layer for each of its stacks, wider while it reaches further.
/// </summary>
public sealed class FrostStormLayers : Component
{
    const float GrowthPerSecond = 8;

    /// <summary>
    /// How much wider the floor and what flies above it get. The floor covers five cells across in place of three.
    /// </summary>
    public float widerField = 5f / 3,
        widerWind = 1.5f;

    public required SceneObject level1,
        level2,
        level3;

    bool _isWide;

    public void Show(int stacks, bool isWide)
    {
        _isWide = isWide;
        Object.IsOn = stacks > 0;
        level2.IsOn = stacks >= 2;
        level3.IsOn = stacks >= 3;
    }

    protected override void Disabled() => level1.LocalScale = level2.LocalScale = level3.LocalScale = Vector2.One;

    protected override void Update()
    {
        float part = 1 - MathF.Exp(-GrowthPerSecond * Clock.Delta);
        Grow(level1, _isWide ? widerField : 1, part);
        Grow(level2, _isWide ? widerWind : 1, part);
        Grow(level3, _isWide ? widerWind : 1, part);
    }

    static void Grow(SceneObject level, float size, float part) =>
        level.LocalScale = Vector2.Lerp(level.LocalScale, new(size), part);
}
