using Engine;

/// <summary>Arrows at the sides of a foe: each lies where the hero should stand, and points the way he should strike.</summary>
public sealed class EnemyWeaknessMarker : Component
{
    public required Sprite upRenderer, downRenderer, leftRenderer, rightRenderer;

    Ref<SceneObject> _foe;

    /// <summary>It is no part of him, or it would go to the pool with him.</summary>
    public void Ride(SceneObject foe) => _foe = foe;

    public void HideAll() => upRenderer.IsOn = downRenderer.IsOn = leftRenderer.IsOn = rightRenderer.IsOn = false;

    public void Show(Direction direction) => Show([direction]);

    public void Show(IEnumerable<Direction> directions)
    {
        upRenderer.IsOn = directions.Contains(Direction.Up);
        downRenderer.IsOn = directions.Contains(Direction.Down);
        leftRenderer.IsOn = directions.Contains(Direction.Left);
        rightRenderer.IsOn = directions.Contains(Direction.Right);
    }

    protected override void LateUpdate()
    {
        if (_foe.Now is { } foe) Object.Position = foe.Position;
        else HideAll();
    }
}
