using Engine;

/// <summary>
/// A light on the floor that shows the way. It lies behind everything in its row, and goes out when the hero steps on
/// it.
/// </summary>
public sealed class FloorGuideEffect : Component
{
    readonly List<Sprite> _sprites = [];
    int[] _orders = [];

    protected override void Created()
    {
        Object.GetAllInChildren(_sprites, alsoInactive: true);
        _orders = [.. _sprites.Select(static sprite => sprite.order)];
        Object.Need<Shape>().ContactBegan += Touch;
    }

    protected override void Enabled()
    {
        int row = (int)MathF.Round(Object.Position.Y);
        for (int i = 0; i < _sprites.Count; i++)
            _sprites[i].order = _orders[i] + SortingOrders.InRow(0, row);
    }

    void Touch(Shape other)
    {
        if (other.Object.Get<Player>() is not null)
            Pool.Return(Object);
    }
}
