using Engine;

/// <summary>
/// One of a hero's looks. If the player doesn't own it, its price stands on the ledge, or a lock when it isn't for
/// sale.
/// </summary>
public sealed class SkinSlotEntry : Component
{
    public required Button button;
    public required Image iconImage;
    public required Box cursor,
        lockObject,
        unsold,
        worn;
    public required Text price;

    public void Show(PlayerData hero, int skin, bool isShown, bool isOwned, bool isWorn)
    {
        iconImage.picture = hero.GetSkinIcon(skin);
        cursor.Object.IsOn = isShown;
        worn.Object.IsOn = isWorn;
        lockObject.Object.IsOn = !isOwned && !hero.IsSkinPurchaseDisabled(skin);
        unsold.Object.IsOn = !isOwned && hero.IsSkinPurchaseDisabled(skin);
        price.Value = AnimatedCurrencyDisplay.FormatNumber(hero.GetSkinUnlockPrice(skin));
    }
}
