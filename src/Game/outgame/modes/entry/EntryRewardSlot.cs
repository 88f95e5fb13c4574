using Engine;

/// <summary>One reward of a mode, and whether it was taken before. A tap tells what the item is for.</summary>
public sealed class EntryRewardSlot : Component
{
    public required Image icon;
    public required Text amount,
        floor;
    public required Box taken;

    Item? _item;

    /// <param name="onFloor">The floor on which the reward lies; 0 for the end of the mode.</param>
    public void Show(ItemIDType item, int count, int onFloor, bool wasTaken)
    {
        _item = DataManager.Instance.ItemDB.GetItemByID((int)item);
        icon.picture = _item?.itemIcon;
        amount.Value = AnimatedCurrencyDisplay.FormatCount(count);
        floor.Object.IsOn = onFloor > 0;
        floor.Show("modes.floor", onFloor);
        taken.Object.IsOn = wasTaken;
    }

    protected override void Created() =>
        Object.Need<Button>().Clicked += () => PopupCanvasManager.Instance.OpenItemSubPopup(_item, Object.Get<Box>());
}
