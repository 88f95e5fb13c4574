using Engine;

/// <summary>
/// A light on the floor that leads somewhere. It lies behind whatever stands in its row, and goes out under the hero's
/// feet.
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
