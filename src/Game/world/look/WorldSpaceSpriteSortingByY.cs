using Engine;

/// <summary>Lets a thing that moves freely stand in front of and behind those on cells.</summary>
public sealed class WorldSpaceSpriteSortingByY : Component
{
    public SortingOrder sortLayer = SortingOrder.UnderFeature;
    public bool updateSorting = true;

    Drawn? _renderer;
    int _initialSortingOrderOffset;

    protected override void Created()
    {
        _renderer = Object.Get<Drawn>();
        _initialSortingOrderOffset = _renderer?.order ?? 0;
    }

    protected override void LateUpdate()
    {
        if (updateSorting && _renderer is { IsAlive: true })
            _renderer.order = _initialSortingOrderOffset + sortLayer.InRow((int)MathF.Round(Object.Position.Y));
    }
}
