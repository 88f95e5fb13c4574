using Engine;

/// <summary>A portal whose picture can have another part behind it and a lock in front of it.</summary>
public sealed class ElevatorPortal : Portal
{
    public Sprite? upperSpriteObject,
        lockSpriteObject;

    public override void UpdateSortingOrder()
    {
        base.UpdateSortingOrder();
        if (ThisGrid is not { } cell)
            return;
        if (upperSpriteObject is not null)
            upperSpriteObject.order = sortOder.InRow(cell.y) - 1;
        if (lockSpriteObject is not null)
            lockSpriteObject.order = sortOder.InRow(cell.y) + 1;
    }

    protected override void Created()
    {
        base.Created();
        if (upperSpriteObject is not null)
            upperSpriteObject.Object.IsOn = false;
    }
}
