using Engine;

/// <summary>Arrows at the sides of a foe: each lies where the hero should stand, and points the way he should strike.</summary>
public sealed class EnemyWeaknessMarker : Component
{
    public required Sprite upRenderer, downRenderer, leftRenderer, rightRenderer;

    public void HideAll() => upRenderer.IsOn = downRenderer.IsOn = leftRenderer.IsOn = rightRenderer.IsOn = false;

    public void Show(Direction direction) => Show([direction]);

    public void Show(ReadOnlySpan<Direction> directions)
    {
        upRenderer.IsOn = directions.Contains(Direction.Up);
        downRenderer.IsOn = directions.Contains(Direction.Down);
        leftRenderer.IsOn = directions.Contains(Direction.Left);
        rightRenderer.IsOn = directions.Contains(Direction.Right);
    }
}
