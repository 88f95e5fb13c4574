using Audio.SFX;
using Engine;

public sealed partial class PopupCanvasManager
{
    /// <summary>
    /// Explains an item. Equipment gets a popup with its values; all else one that says what it is for and where it is
    /// spent.
    /// </summary>
    /// <param name="source">The cell that was tapped.</param>
    public void OpenItemSubPopup(Item? item, Box? source)
    {
        if (item is null)
            return;
        if (item is EquipmentItem piece)
        {
            OpenEquipmentInfoPopup(new(piece), source?.Object.Position ?? default, showActions: false);
            return;
        }
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        about.Prepare(item, source);
        Open(about);
    }

    public void OpenItemSubPopup(
        string displayName,
        string description,
        Picture? icon,
        Box? source,
        ItemUse? use = null
    )
    {
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        about.PrepareInfo(displayName, description, icon, source, use);
        Open(about);
    }

    static void Open(ItemSubPopupUI about)
    {
        if (about.IsOpen)
            return;
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        about.Open();
    }
}
