using Engine;

/// <summary>The body of an altar on its cell, and what floats above it.</summary>
public sealed class Alter : NamedFeature
{
    /// <summary>The blessing's icon. It rises from the place that the file gives it, and sinks back there.</summary>
    public required Sprite blessingIconRenderer;

    /// <summary>Shown for as long as the blessing is.</summary>
    public required SceneObject particleEffect;

    /// <summary>Plays once, when the blessing appears.</summary>
    public required SceneObject birthEffect;

    /// <summary>Shown around a blessing whose sign matches every other.</summary>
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
