/*
 * Fills a row of slots with the looks of the selected hero, and sells the one that is being tried
 * on. Show redraws everything from HeroSelection, which holds the hero and the look on view. A tap
 * on a slot goes to Choose, which saves an owned look and passes it on to the selection. A
 * purchase notes its hero and look in _bought when the button is pressed, and Wear or
 * TellTooFewTickets handles the answer.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// The looks of the hero in the light. The player can try on one that he doesn't own, and then buy it.
/// </summary>
public sealed class HeroWardrobe : Component
{
    const float MessageSeconds = 1;
    const string TooFewTickets = "ERR_NOT_ENOUGH_SKIN_TICKET";

    public required HeroSelection selection;
    public required Box skinSlots;
    public required Template slotTemplate;
    public required PayButton heroSkinBuyBTN;
    public required Button buyButton;
    public required Text heroSkinBuyPriceText;

    readonly List<SkinSlotEntry> _slots = [];
    (PlayerType Hero, int Skin) _bought;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Show()
    {
        PlayerData hero = selection.Hero;
        // While the player is picking, the mark follows the selection, because Choose saves
        // nothing then.
        int worn = selection.IsPicking ? selection.Skin : HeroSelection.KeptSkin(selection.Type),
            count = hero.GetSkinCount();
        // Slots are added but not removed. After a hero with 5 looks, one with 3 leaves slots 3
        // and 4 switched off by the loop below.
        while (_slots.Count < count)
            AddSlot();
        for (int i = 0; i < _slots.Count; i++)
        {
            _slots[i].Object.IsOn = i < count;
            if (i < count)
                _slots[i]
                    .Show(hero, i, i == selection.Skin, HeroSelection.IsOwned(selection.Type, i), isWorn: i == worn);
        }
        buyButton.Object.IsOn = selection.Offer is not null;
        if (selection.Offer is not { } price)
            return;
        heroSkinBuyPriceText.Show(
            "heroes.buy",
            AnimatedCurrencyDisplay.FormatNumber(price.Owned),
            AnimatedCurrencyDisplay.FormatNumber(price.Amount)
        );
        buyButton.isPressable = price.IsPayable && !selection.IsSpending;
    }

    protected override void Created()
    {
        buyButton.Object.Need<LockedPress>().Tell(() => selection.IsSpending ? null : ItemIDType.SkinTicket);
        heroSkinBuyBTN.WhenPressed(
            () =>
            {
                // Noted now because the player may turn to another hero or look before the answer
                // comes.
                _bought = (selection.Type, selection.Skin);
                return HeroPurchases.Dressing(_bought.Hero, _bought.Skin);
            },
            HeroPurchases.Dress,
            (_, _) => Wear(),
            refused: TellTooFewTickets
        );
    }

    void AddSlot()
    {
        SkinSlotEntry slot = slotTemplate.Copy(skinSlots.Object).Need<SkinSlotEntry>();
        // The count before adding is the new slot's own index, from 0. Slots keep their places, so
        // the handler fits whichever hero is shown.
        int skin = _slots.Count;
        slot.button.Clicked += () => Choose(skin);
        _slots.Add(slot);
    }

    void Choose(int skin)
    {
        bool isOwned = HeroSelection.IsOwned(selection.Type, skin);
        // A look that isn't owned can be tried on, except while picking.
        if (selection.IsPicking && !isOwned)
            return;
        if (!selection.IsPicking && isOwned)
            Save.SetLocalSelectedSkinIndex(selection.Type, skin);
        selection.Look(skin);
    }

    /// <summary>The hero puts the new look on at once.</summary>
    void Wear()
    {
        (PlayerType hero, int skin) = _bought;
        // The answer alone isn't enough: the look is put on only if it now counts as owned.
        if (!HeroSelection.IsOwned(hero, skin))
            return;
        // Saved before the check of IsActive, so the look is kept even if the player has left the
        // screen.
        Save.SetLocalSelectedSkinIndex(hero, skin);
        if (!IsActive)
            return;
        PopupCanvasManager.Instance.OpenGetHeroPopup(hero, skin);
        // If another hero is on view by now, his look stays as it is.
        if (selection.Type == hero)
            selection.Look(skin);
        selection.Refresh();
    }

    /// <summary>The tickets may have been spent on another device. Other reasons are told by the button.</summary>
    static bool TellTooFewTickets(string reason)
    {
        if (reason != TooFewTickets)
            return false;
        SystemMessages.Refuse(Price.ShortageOf(ItemIDType.SkinTicket), MessageSeconds);
        return true;
    }
}
