using Engine;

/// <summary>
/// Keeps the drawing order of a thing that moves freely, so that it passes in front of and behind the things on cells.
/// </summary>
public sealed class WorldSpaceSpriteSortingByY : Component
{
    public SortingOrder sortLayer = SortingOrder.UnderFeature;
    public bool updateSorting = true;

    int _initialSortingOrderOffset;

    Drawn Renderer => field ??= Object.Need<Drawn>();

    protected override void Created() => _initialSortingOrderOffset = Renderer.order;

    protected override void LateUpdate()
    {
        if (updateSorting)
            Renderer.order = _initialSortingOrderOffset + sortLayer.InRow((int)MathF.Round(Object.Position.Y));
    }
}
