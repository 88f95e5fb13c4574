using Engine;

/// <summary>The body of an altar on its cell, and what floats above it.</summary>
public sealed class Alter : NamedFeature
{
    /// <summary>The icon floats around the place that it has in the file.</summary>
    public required Sprite blessingIconRenderer;

    /// <summary>Seen as long as the blessing is.</summary>
    public required SceneObject particleEffect;

    /// <summary>Seen once, when the blessing comes.</summary>
    public required SceneObject birthEffect;

    /// <summary>Around a blessing that matches every other.</summary>
    public required SceneObject oblivionEffectObject;

    public override void UpdateSortingOrder()
    {
        base.UpdateSortingOrder();
        // Over everything that stands in its row.
        if (ThisGrid is { y: var row })
            blessingIconRenderer.order = SortingOrder.Player.InRow(row);
    }

    public override void Interact(Player player) => Object.Need<BlessingAltarController>().Interact(player);
}
