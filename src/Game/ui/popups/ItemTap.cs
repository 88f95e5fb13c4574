using Engine;

/// <summary>A touch tells what a thing is that a screen only shows.</summary>
public sealed class ItemTap : Component
{
    public required Item item;

    /// <summary>Points that are spent at once are in no bag.</summary>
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
