using Engine;

/// <summary>
/// Something that a package holds, with its name, on the colour of its rarity; a tap tells what it is for.
/// </summary>
public sealed class PackageRewardSlotView : Component
{
    public required Image thing;
    public required Text amount,
        itemName;

    /// <summary>The coloured background; null where the thing stands without one.</summary>
    public Image? ground;

    /// <summary>The backgrounds by rarity, from common on.</summary>
    public Picture[] raritySprites = [];

    Item? _item;

    public void Show(string reward, int count)
    {
        _item = AccountItems.ItemOf(reward) is { } known ? DataManager.Instance.ItemDB.GetItemByID((int)known) : null;
        thing.picture = _item?.itemIcon;
        if (ground is not null)
            ground.picture = raritySprites[(int)(_item?.displayRarity ?? ItemRarity.Common)];
        amount.Value = AnimatedCurrencyDisplay.FormatCount(count);
        itemName.isPlain = _item is null;
        itemName.WriteBy(() => _item is null ? reward : EquipmentNames.Of(_item));
    }

    protected override void Created() =>
        Object.Need<Button>().Authored += () => PopupCanvasManager.Instance.OpenItemSubPopup(_item, Object.Get<Box>());
}
