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

    BlessingAltarController Controller => field ??= Object.Need<BlessingAltarController>();

    /// <summary>
    /// A player who has touched the altar before its blessing had risen, and has gone, must not think that he has it.
    /// </summary>
    protected override bool HasNews => Controller is { WasTouchedInVain: true, OpensByItself: false };

    protected override string Words => HasNews ? "altar.again" : base.Words;

    public override void UpdateSortingOrder()
    {
        base.UpdateSortingOrder();
        // Over everything that stands in its row.
        if (ThisGrid is { y: var row })
            blessingIconRenderer.order = SortingOrder.Player.InRow(row);
    }

    public override void Interact(Player player) => Controller.Interact(player);

    /// <summary>What is told about the blessing would cover words above it as soon as the hero stands below.</summary>
    protected override float HeightBeside(Vector2Int hero) =>
        !HasNews || hero.x != 0 || hero.y >= 0 ? base.HeightBeside(hero)
        : hero.y == -1 ? Below - 1
        : Below;
}
