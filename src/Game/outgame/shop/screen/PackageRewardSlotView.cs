using Engine;
using OutGame.Backend;

/// <summary>Something that a package holds; a tap tells what it is.</summary>
public sealed class PackageRewardSlotView : Component
{
    public required Image thing;
    public required Text amount;

    Item? _item;

    public void Show(string reward, int count)
    {
        _item = ItemNames.Find(reward) is { } known ? DataManager.Instance?.ItemDB?.GetItemByID((int)known) : null;
        thing.picture = _item?.itemIcon;
        amount.isPlain = _item is null;
        amount.Value = _item is null ? reward : AnimatedCurrencyDisplay.FormatCount(Math.Max(0, count));
    }

    protected override void Created() => Object.Get<Button>()!.Authored += () => PopupCanvasManager.InstanceOrNone?.OpenItemSubPopup(_item, Object.Get<Box>()); // So its file says.
}
