using Engine;

/// <summary>The body of an altar on its cell, and what floats above it.</summary>
public sealed class Alter : NamedFeature
{
    /// <summary>Its place in the file is where it rests.</summary>
    public required Sprite blessingIconRenderer;

    /// <summary>Seen as long as the blessing is.</summary>
    public required SceneObject particleEffect;

    /// <summary>Seen once, when the blessing comes.</summary>
    public required SceneObject birthEffect;

    /// <summary>Around a blessing that matches every other.</summary>
    public required SceneObject oblivionEffectObject;

    BlessingAltarController? _altarController;

    public override bool Initialize(Grid? newGrid)
    {
        bool isPlaced = base.Initialize(newGrid);
        _altarController = Object.Get<BlessingAltarController>();
        return isPlaced;
    }

    public override void UpdateSortingOrder()
    {
        base.UpdateSortingOrder();
        // Over everything that stands in its row.
        if (ThisGrid is { y: var row })
            blessingIconRenderer.order = SortingOrder.Player.InRow(row);
    }

    public override void Interact(Player player) => _altarController?.Interact(player);
}
