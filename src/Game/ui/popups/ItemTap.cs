using Engine;

/// <summary>On an icon of an item: a tap opens the popup that explains the item.</summary>
public sealed class ItemTap : Component
{
    public required Item item;

    /// <summary>
    /// Whether the popup says how many the player has. Points that are used up at once are never owned.
    /// </summary>
    public bool isOwned = true;

    protected override void Created()
    {
        Object.Need<Button>().Clicked += () =>
        {
            if (isOwned)
                PopupCanvasManager.Instance.OpenItemSubPopup(item, Object.Get<Box>());
            else
                PopupCanvasManager.Instance.OpenItemSubPopup(
                    item.localizedName.Name,
                    item.localizedDescription?.Name ?? "",
                    item.itemIcon,
                    Object.Get<Box>(),
                    item.use
                );
        };
    }
}
