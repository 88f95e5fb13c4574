using Engine;

/// <summary>Burns on a wall or pillar, and lies in front of it with all its parts.</summary>
public sealed class Torch : GridAttachment
{
    public Sprite[] specialRenderers = [];

    public override void UpdateSortingOrder()
    {
        if (Host is not { IsAlive: true, ThisGrid: { } grid })
            return;
        foreach (Sprite part in specialRenderers)
            part.order = sortOder.InRow(grid.y);
    }
}
