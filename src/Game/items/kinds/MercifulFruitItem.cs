using Engine;

/// <summary>A fruit that a blessing lets grow. The blessing decides what it does.</summary>
public sealed class MercifulFruitItem : Item
{
    MercifulFruitType _fruit;
    IGrowsFruit? _tree;

    /// <summary>Makes the item for one fruit of that kind.</summary>
    public MercifulFruitItem Bind(MercifulFruitType fruit, IGrowsFruit tree, Picture look)
    {
        var grown = (MercifulFruitItem)MemberwiseClone();
        grown._fruit = fruit;
        grown._tree = tree;
        grown.itemIcon = look;
        return grown;
    }

    protected override void Take(Pickup found)
    {
        base.Take(found with { Times = 1 });
        _tree?.OnFruitPickedUp(_fruit);
    }
}

public enum MercifulFruitType
{
    Red = 0,
    Orange = 1,
    DarkBrown = 2,
    Green = 3,
    Yellow = 4,
}

public interface IGrowsFruit
{
    void OnFruitPickedUp(MercifulFruitType fruit);
}
