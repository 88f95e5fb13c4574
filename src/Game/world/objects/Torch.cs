using Engine;

/// <summary>A torch on a wall or pillar. All its parts are drawn in front of that.</summary>
public sealed class Torch : GridAttachment
{
    public Sprite[] specialRenderers = [];

    public override void UpdateSortingOrder()
    {
        if (Host is not { ThisGrid: { } grid })
            return;
        foreach (Sprite part in specialRenderers)
            part.order = sortOder.InRow(grid.y);
    }
}
