using System.Numerics;
using Engine;

/// <summary>An item that lies in a room.</summary>
public partial class ItemEntity : GridCover
{
    public required Sprite itemSprite;

    /// <summary>None before it is placed, and again once it is gone.</summary>
    public Item? thisItemData;

    public RoomController? ParentRoom { get; private set; }

    protected override void Created()
    {
        base.Created();
        sortOder = SortingOrder.Feature;
    }

    protected override void Disabled()
    {
        GridClear();
        (thisItemData, ParentRoom) = (null, null);
    }

    /// <summary>Lays it on the cell at that place, if there is one.</summary>
    public virtual void SetItemData(Item item, RoomController? spawnerRoom, Vector3 position)
    {
        (thisItemData, ParentRoom, itemSprite.picture) = (item, spawnerRoom, item.itemIcon);
        Object.Position = new(position.X, position.Y);
        GridClear();
        Initialize(GridRepository.Instance?.GetGridAt((int)MathF.Round(position.X), (int)MathF.Round(position.Y)));
    }

    // Stepping on it is not enough to collect it.
    public override void OnCharacterEnter(Character character) { }
    public override void OnCharacterLeave(Character character) { }
}
