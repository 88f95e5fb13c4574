/*
 * Opens the collection and its popups for using and destroying items; the two item popups only
 * receive the item, its limit and a callback, so using or destroying is left to the caller's
 * callback.
 */
using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    public void OpenCollection() => Popups.Get<CollectionUI>().Show();

    /// <param name="quantityStep">Only whole steps can be chosen.</param>
    /// <param name="liveMaxProvider">Says how many there are by now.</param>
    public void OpenItemUsePopup(
        Item item,
        int maxQuantity,
        Action<int> onConfirmUse,
        int quantityStep = 1,
        Func<int>? liveMaxProvider = null
    )
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups
            .Get<ItemUsePopupUI>()
            .Object.Need<ItemUsePopupController>()
            .Open(item, maxQuantity, onConfirmUse, quantityStep, liveMaxProvider);
    }

    /// <summary>
    /// The limit is passed once, with no provider for a later count as in OpenItemUsePopup, so it
    /// can be outdated on confirming; ThrownItems.Throw refuses counts above the current one.
    /// </summary>
    public void OpenDestroyItemPopup(Item item, int maxQty, Action<int> onConfirmDestroy)
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Get<DestroyItemPopupUI>().PrepareAndOpen(item, maxQty, onConfirmDestroy);
    }
}
