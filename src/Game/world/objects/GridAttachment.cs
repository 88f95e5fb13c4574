using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>A decoration that hangs on the feature of its cell and disappears with it.</summary>
public class GridAttachment : Component
{
    /// <summary>The room places its picture one cell away on this side.</summary>
    public CardinalDir spawnOffset = CardinalDir.None;
    public SortingOrder sortOder = SortingOrder.OverFeature;

    public Grid? ThisGrid { get; protected set; }
    public GridFeature? Host { get; protected set; }

    protected Sprite? thisRenderer { get; private set; }

    /// <summary>Destroys the decoration, and returns false, if there is no feature to hang on.</summary>
    public virtual bool Initialize([NotNullWhen(true)] Grid? grid)
    {
        ThisGrid = grid;
        if (grid?.GridEntity is not GridFeature host)
        {
            Object.Destroy();
            return false;
        }
        Host = host;
        host.RegisterAttachment(this);
        UpdateSortingOrder();
        return true;
    }

    public virtual void UpdateSortingOrder()
    {
        if (thisRenderer is not null && Host is { ThisGrid: { } grid })
            thisRenderer.order = sortOder.InRow(grid.y);
    }

    public void ClearAndDestroy()
    {
        Host?.UnregisterAttachment(this);
        Object.Destroy();
    }

    protected override void Created() => thisRenderer = Object.GetInChildren<Sprite>();
}
