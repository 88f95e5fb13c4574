using Engine;
using OutGame.Backend;

/// <summary>
/// The looks of the hero in the light. The player can try on one that he doesn't own, and then buy it.
/// </summary>
public sealed class HeroWardrobe : Component
{
    const float MessageSeconds = 1;
    const string TooFewTickets = "ERR_NOT_ENOUGH_SKIN_TICKET";

    public required CharacterSelectUIController controller;
    public required Box skinSlots;
    public required Template slotTemplate;
    public required PayButton heroSkinBuyBTN;
    public required Button buyButton;
    public required Text heroSkinBuyPriceText;

    readonly List<SkinSlotEntry> _slots = [];

    /// <summary>The look that is shown is only tried on: the player doesn't own it.</summary>
    bool _isTriedOn;
    (PlayerType Hero, int Skin) _bought;

    /// <summary>The look that is shown. The save may hold another one.</summary>
    public int Skin { get; private set; }

    /// <summary>Whether the gold button sells the look that is shown.</summary>
    public bool IsOffering => Offer is not null;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    PlayerData Hero => controller.Hero;

    /// <summary>The price of the look that is tried on; null when it can't be bought.</summary>
    Price? Offer
    {
        get
        {
            bool isForSale =
                _isTriedOn
                && controller.IsUnlocked(controller.Selection)
                && !IsOwned(controller.Selection, Skin)
                && !Hero.IsSkinPurchaseDisabled(Skin);
            return isForSale ? new(ItemIDType.SkinTicket, Hero.GetSkinUnlockPrice(Skin)) : null;
        }
    }

    public bool IsOwned(PlayerType hero, int skin) =>
        skin < 1 || Save.GetCharacterProgress(hero).unlockedSkinIndices.Contains(skin);

    /// <summary>
    /// The look that the save holds for a hero, or his first one if the player doesn't own that look any more.
    /// </summary>
    public int KeptSkin(PlayerType hero)
    {
        int kept = Save.GetLocalSelectedSkinIndex(hero);
        bool isThere = kept < DataManager.Instance.PlayerDB.GetPlayerByType(hero)!.GetSkinCount(); // Each has a record.
        return isThere && IsOwned(hero, kept) ? kept : 0;
    }

    /// <summary>Begins anew with a hero who steps into the light.</summary>
    public void Begin(PlayerType hero)
    {
        Skin = KeptSkin(hero);
        _isTriedOn = false;
    }

    /// <summary>Shows the hero in the look that another screen asks for, if the player has it.</summary>
    public void Look(int skin)
    {
        if (skin < Hero.GetSkinCount() && IsOwned(controller.Selection, skin))
            Skin = skin;
    }

    /// <summary>
    /// Checks the shown look after an answer of the server. One that is tried on stays, or the button would suddenly
    /// sell something else.
    /// </summary>
    public void Settle()
    {
        if (IsOwned(controller.Selection, Skin))
            _isTriedOn = false;
        else if (!_isTriedOn)
            Skin = KeptSkin(controller.Selection);
    }

    public void Refresh()
    {
        PlayerData hero = Hero;
        int kept = KeptSkin(hero.playerType),
            count = hero.GetSkinCount();
        while (_slots.Count < count)
            AddSlot();
        for (int i = 0; i < _slots.Count; i++)
        {
            _slots[i].Object.IsOn = i < count;
            if (i < count)
                _slots[i]
                    .Show(hero, i, i == Skin, IsOwned(hero.playerType, i), i == (controller.IsPicking ? Skin : kept));
        }
        buyButton.Object.IsOn = IsOffering;
        if (Offer is not { } price)
            return;
        heroSkinBuyPriceText.Show(
            "heroes.buy",
            AnimatedCurrencyDisplay.FormatNumber(price.Owned),
            AnimatedCurrencyDisplay.FormatNumber(price.Amount)
        );
        buyButton.isPressable = price.IsPayable && !controller.training.IsSpending;
    }

    protected override void Created()
    {
        HeroTraining.TellWhenLocked(buyButton, () => controller.training.IsSpending ? null : ItemIDType.SkinTicket);
        heroSkinBuyBTN.WhenPressed(
            () =>
            {
                _bought = (controller.Selection, Skin);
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
        int skin = _slots.Count;
        slot.button.Clicked += () => Choose(skin);
        _slots.Add(slot);
    }

    void Choose(int skin)
    {
        bool isOwned = IsOwned(controller.Selection, skin);
        if (!isOwned && controller.IsPicking)
            return;
        Skin = skin;
        _isTriedOn = !isOwned;
        if (isOwned && !controller.IsPicking && skin != KeptSkin(controller.Selection))
        {
            Save.SetLocalSelectedSkinIndex(controller.Selection, skin);
            controller.RefreshView();
        }
        else
            controller.ShowSelection();
    }

    /// <summary>The hero puts the new look on at once.</summary>
    void Wear()
    {
        (PlayerType hero, int skin) = _bought;
        if (!IsOwned(hero, skin))
            return;
        Save.SetLocalSelectedSkinIndex(hero, skin);
        if (!IsActive)
            return;
        PopupCanvasManager.Instance.OpenGetHeroPopup(hero, skin);
        if (controller.Selection == hero)
            Skin = skin;
        controller.RefreshView();
    }

    /// <summary>The tickets may have been spent on another device. Other reasons are told by the button.</summary>
    static bool TellTooFewTickets(string reason)
    {
        if (reason != TooFewTickets)
            return false;
        PopupCanvasManager.Instance.ShowSystemMessageType2(Price.ShortageOf(ItemIDType.SkinTicket), MessageSeconds);
        return true;
    }
}
