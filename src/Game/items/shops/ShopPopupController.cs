using Audio.SFX;
using Engine;

/// <summary>
/// The shop that a hero meets in a run. The first tap on an item describes it, and a second one buys it. The hero gets
/// what he has paid for even if the game is closed in between. <see cref="ShopRerolls"/> brings new goods.
/// </summary>
public sealed class ShopPopupController : Component
{
    public required ShopGoods goods;

    readonly BoughtBlessings _bought;
    readonly ShopRerolls _rerolls;

    // Open sets it. Whatever uses it is begun by its buttons, except GoldChanged, which looks first.
    NPCShopPopupUI _view = null!;
    Ref<Player> _hero;

    /// <summary>The place of the item that the player has tapped once.</summary>
    int? _selected;

    /// <summary>Whether the hero has visited the merchant of this room before.</summary>
    bool _hasGreeted;

    public ShopPopupController()
    {
        _bought = new(this);
        _rerolls = new(this);
    }

    /// <summary>Null until the hero visits a merchant, unless the room still owes him something.</summary>
    internal ShopStock? Stock { get; private set; }

    /// <summary>Karma can lower all prices by this factor.</summary>
    static float KarmaFactor => KarmaRuntimeModifiers.Tuning.ZerizShopKarmaPriceMultiplier;

    /// <param name="customLootTable">Null for the usual goods.</param>
    public void Open(
        Player player,
        LootTable? customLootTable,
        string shopObjectKey,
        RoomController? shopRoomController
    )
    {
        if (_view is not { IsAlive: true })
            Prepare(Popups.Get<NPCShopPopupUI>());
        _hero = player;
        _selected = null;
        // The shop stops play, and gold that still flies to the hero would hang in the air until he leaves.
        ItemFlight.FinishGold();
        LootTable pool = customLootTable ?? goods.shopItemPool;
        if (Stock?.Key != shopObjectKey || Stock.Pool != pool)
            Stock = new(goods, pool, shopRoomController, shopObjectKey, _view.shopSlots.Length);
        if (_hasGreeted)
            _view.GreetAgain();
        else
            _view.Greet();
        _hasGreeted = true;
        Refresh();
        _view.Open();
        // From the way out, the first step to the goods would lead to the button that changes them all.
        if (Stock.Places.FindIndex(static place => place.CanBeBought) is >= 0 and var first)
            LeadKeysTo(first);
        _bought.HandOver();
    }

    /// <summary>
    /// Called when a room is entered, since each room sells other goods. In a continued run the room may still owe the
    /// player something that he has paid for.
    /// </summary>
    /// <param name="room">Changes nothing: the room in play has the goods.</param>
    public void ResetShopInventory(Room room)
    {
        Stock = null;
        _selected = null;
        _hasGreeted = false;
        if (GameManager.Instance.CurrentRoom is not { } entered)
            return;
        foreach (ZerizShopStockSave shop in entered.Records.ZerizShops)
        {
            var stock = new ShopStock(goods, goods.shopItemPool, entered, shop.objectKey ?? "", shop.itemIds.Count);
            if (!stock.IsOwing)
                continue;
            Stock = stock;
            _bought.HandOver();
            return;
        }
    }

    internal void Refresh()
    {
        if (Stock is not { } stock)
            return;
        for (int i = 0; i < _view.shopSlots.Length; i++)
        {
            ShowPlace(_view.shopSlots[i], stock.Places.ElementAtOrDefault(i));
            _view.shopSlots[i].SetSelected(i == _selected);
        }
        int? wanted = _selected is { } chosen ? PriceOf(stock.Places[chosen]) : null;
        _view.Offer(wanted, ItemManager.Instance.Gold >= wanted);
        _view.buy.isPressable = !_rerolls.IsAdRunning;
        _rerolls.Show(_view, stock, isOffered: wanted is null);
    }

    internal void Reroll(ShopStock stock)
    {
        _selected = null;
        stock.Reroll();
        // A hasty second press would replace the new goods, and cost gold, before the player has seen them.
        EarlyPresses.KeepFrom(_view.rerollGoldButton);
        _view.TellOfNewGoods();
        Refresh();
        _view.ShowNewGoods();
    }

    internal void Refuse() => _view.Refuse();

    protected override void Enabled()
    {
        EventManager.Instance.OnRoomEnter += ResetShopInventory;
        ItemManager.Instance.OnGoldChanged += GoldChanged;
    }

    protected override void Disabled()
    {
        EventManager.Instance.OnRoomEnter -= ResetShopInventory;
        ItemManager.Instance.OnGoldChanged -= GoldChanged;
        _rerolls.ForgetAd();
    }

    void Prepare(NPCShopPopupUI view)
    {
        _view = view;
        for (int i = 0; i < view.shopSlots.Length; i++)
        {
            int place = i;
            view.shopSlots[i].purchaseButton.Clicked += () => Touch(place);
        }
        view.cancel.Clicked += () => WithChosen(LayBack);
        view.buy.Clicked += () => WithChosen(Touch);
        _rerolls.Bind(view);
    }

    /// <summary>Nothing is chosen any more if the hero has entered another room with the shop still open.</summary>
    void WithChosen(Action<int> press)
    {
        if (_selected is { } chosen)
            press(chosen);
    }

    void GoldChanged(int gold)
    {
        if (_view is { IsAlive: true, IsOpen: true })
            Refresh();
    }

    /// <param name="place">Null where the stock is smaller than the counter.</param>
    void ShowPlace(ShopSlotUI slot, ShopItemRuntimeData? place)
    {
        if (place is null || !place.CanBeBought)
        {
            slot.SetAsSoldOut(place is { isSold: true, item: not null });
            return;
        }
        int price = PriceOf(place);
        slot.DisplayItem(
            place.item,
            place.blessing,
            price,
            DiscountPercentOf(place),
            isAffordable: ItemManager.Instance.Gold >= price
        );
    }

    /// <summary>The discount on the price tag. While karma makes everything cheaper, only its share is named.</summary>
    int DiscountPercentOf(ShopItemRuntimeData place)
    {
        // Effects of karma that came and went may leave a factor that isn't exactly 1.
        if (KarmaFactor < 0.999f)
            return PercentOff(KarmaFactor);
        return place.isDiscounted ? PercentOff(goods.salePart) : 0;

        static int PercentOff(float part) => (int)MathF.Round((1 - part) * 100);
    }

    static int PriceOf(ShopItemRuntimeData place) => Math.Max(1, (int)MathF.Round(place.finalPrice * KarmaFactor));

    void Touch(int index)
    {
        if (Stock is not { } stock)
            return;
        ShopItemRuntimeData place = stock.Places[index];
        if (!place.CanBeBought)
        {
            // The greeting replaces what the merchant has said about the chosen item, so nothing stays chosen.
            _selected = null;
            _view.GreetAgain();
            Refresh();
            return;
        }
        if (_selected == index)
        {
            Buy(index, place, place.item, stock);
            return;
        }
        _selected = index;
        // A double click would otherwise buy the item before the player has read about it.
        EarlyPresses.KeepFrom(_view.shopSlots[index].purchaseButton);
        bool isHidden = place.item is Bless && KarmaHiddenBlessingWorld.ShouldHide;
        if (isHidden)
            _view.GreetAgain();
        else
            _view.Say(place.item, place.blessing);
        Refresh();
    }

    void LayBack(int chosen)
    {
        _selected = null;
        _view.GreetAgain();
        Refresh();
        LeadKeysTo(chosen);
    }

    /// <summary>
    /// Keeps the frame of the keys at the goods. It would move to the way out otherwise, which appears where a button
    /// was.
    /// </summary>
    void LeadKeysTo(int place) => KeyCursor.Instance.Offer(_view.shopSlots[place].purchaseButton);

    void Buy(int index, ShopItemRuntimeData place, Item item, ShopStock stock)
    {
        // An ad ends with new goods, which would replace a blessing that is bought but not yet on the board.
        if (_rerolls.IsAdRunning || _hero.Now is not { } hero)
            return;
        if (!ItemManager.Instance.SpendGold(PriceOf(place)))
        {
            Refuse();
            return;
        }
        place.isSold = true;
        _selected = null;
        Sfx.Play(SfxId.UI_Shop_ZerizBuy);
        DailyQuestManager.Instance.ReportProgress(DailyQuestType.BuyFromZeriz, 1);
        if (AchievementManager.IsNormalModeAchievementRun())
            AchievementManager.Instance.UpdateProgress(AchievementTriggerType.TradeWithStra, 1);
        // The last argument names the gift, since the account gets each gift only once.
        if (!place.IsOwed)
            item.OnPickup(
                hero,
                floorPickupEffectMultiplier: 1,
                pickupSpawnSeq: 0,
                $"{stock.Key}:bought:{stock.RerollCount}:{index}"
            );
        stock.Keep();
        _view.Thank();
        Refresh();
        LeadKeysTo(index);
        _bought.HandOver();
    }
}
