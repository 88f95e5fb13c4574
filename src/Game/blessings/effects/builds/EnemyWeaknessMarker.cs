using System.Numerics;
using Engine;

/// <summary>
/// Arrows at the sides of an enemy. Each lies where the hero should stand, and points where he should strike.
/// </summary>
public sealed class EnemyWeaknessMarker : Component
{
    public required Sprite upRenderer,
        downRenderer,
        leftRenderer,
        rightRenderer;

    Vector2 _down,
        _left,
        _right;

    /// <summary>Moves the arrows of large enemies farther out, so that they leave the face free.</summary>
    public void Fit(Enemy foe)
    {
        const float OverHead = 0.3f;
        float aside = (foe.data.gridSize.x - 1) / 2f;
        leftRenderer.Object.LocalPosition = _left + new Vector2(aside, 0);
        rightRenderer.Object.LocalPosition = _right - new Vector2(aside, 0);
        downRenderer.Object.LocalPosition =
            aside > 0 ? _down with { Y = foe.Renderer.Bounds.Most.Y - foe.Object.Position.Y + OverHead } : _down;
    }

    public void HideAll() => upRenderer.IsOn = downRenderer.IsOn = leftRenderer.IsOn = rightRenderer.IsOn = false;

    public void Show(Direction direction) => Show([direction]);

    public void Show(IEnumerable<Direction> directions)
    {
        upRenderer.IsOn = directions.Contains(Direction.Up);
        downRenderer.IsOn = directions.Contains(Direction.Down);
        leftRenderer.IsOn = directions.Contains(Direction.Left);
        rightRenderer.IsOn = directions.Contains(Direction.Right);
    }

    protected override void Created()
    {
        _down = downRenderer.Object.LocalPosition;
        _left = leftRenderer.Object.LocalPosition;
        _right = rightRenderer.Object.LocalPosition;
    }
}
