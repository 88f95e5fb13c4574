using System.Collections;
using Audio.SFX;
using Engine;
using OutGame.Ads;

/// <summary>
/// The shop that a hero meets in a run. The first tap on an item describes it, and a second one buys it. The hero gets
/// what he has paid for even if the game is closed in between.
/// </summary>
public sealed class ShopPopupController : Component
{
    public required ShopGoods goods;

    ShopStock? _stock;
    NPCShopPopupUI _view = null!; // Open sets it, and only GoldChanged may come before.
    Ref<Player> _hero;

    /// <summary>Hands bought blessings over, one after the other.</summary>
    Routine? _handing;

    /// <summary>The place of the item that the player has tapped once.</summary>
    int? _selected;
    bool _isAdRunning;

    /// <summary>Karma can lower all prices by this factor.</summary>
    static float KarmaFactor => KarmaManager.Instance.ZerizShopKarmaPriceMultiplier;

    static bool CanHandOver =>
        !TransitionCanvasManager.Instance.IsCovered
        && !GameManager.Instance.onTransition
        && GameManager.Instance.CurrentState == GameManager.GameState.InRun;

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
        LootTable pool = customLootTable ?? goods.shopItemPool;
        if (_stock?.Key != shopObjectKey || _stock.Pool != pool)
            _stock = new(goods, pool, shopRoomController, shopObjectKey, _view.shopSlots.Length);
        _view.Greet();
        Refresh();
        _view.Open();
        HandOver();
    }

    /// <summary>
    /// Called when a room is entered, since each room sells other goods. In a continued run the room may still owe the
    /// player something that he has paid for.
    /// </summary>
    /// <param name="room">Changes nothing: the room in play has the goods.</param>
    public void ResetShopInventory(Room room)
    {
        _stock = null;
        _selected = null;
        if (GameManager.Instance.CurrentRoom is not { } entered)
            return;
        foreach (ZerizShopStockSave shop in entered.Records.ZerizShops)
        {
            var stock = new ShopStock(goods, goods.shopItemPool, entered, shop.objectKey ?? "", shop.itemIds.Count);
            if (!stock.IsOwing)
                continue;
            _stock = stock;
            HandOver();
            return;
        }
    }

    protected override void Enabled()
    {
        EventManager.Instance.OnRoomEnter += ResetShopInventory;
        ItemManager.Instance.OnGoldChanged += GoldChanged;
    }

    protected override void Disabled()
    {
        EventManager.Instance.OnRoomEnter -= ResetShopInventory;
        ItemManager.Instance.OnGoldChanged -= GoldChanged;
        _isAdRunning = false;
    }

    void Prepare(NPCShopPopupUI view)
    {
        _view = view;
        for (int i = 0; i < view.shopSlots.Length; i++)
        {
            int place = i;
            view.shopSlots[i].purchaseButton.Clicked += () => Touch(place);
        }
        view.cancel.Clicked += LayBack;
        view.buy.Clicked += () =>
        {
            if (_selected is { } chosen)
                Touch(chosen);
        };
        view.rerollAdButton.Clicked += RerollAfterAd;
        view.rerollAdFreeButton.Clicked += RerollForNothing;
        view.rerollGoldButton.Clicked += RerollForGold;
        view.rerollGoldCostText.Value = AnimatedCurrencyDisplay.FormatNumber(goods.rerollGold);
    }

    void GoldChanged(int gold)
    {
        if (_view is { IsAlive: true, IsOpen: true })
            Refresh();
    }

    void Refresh()
    {
        if (_stock is not { } stock)
            return;
        for (int i = 0; i < _view.shopSlots.Length; i++)
        {
            ShowPlace(_view.shopSlots[i], stock.Places.ElementAtOrDefault(i));
            _view.shopSlots[i].SetSelected(i == _selected);
        }
        int? wanted = _selected is { } chosen ? PriceOf(stock.Places[chosen]) : null;
        _view.Offer(wanted, ItemManager.Instance.Gold >= wanted);
        bool isNothingChosen = wanted is null,
            isFirst = stock.RerollCount == 0;
        _view.rerollAdButton.Object.IsOn = isNothingChosen && isFirst && ShopManager.Ads is not null;
        _view.rerollAdFreeButton.Object.IsOn = isNothingChosen && isFirst && ShopManager.Ads is null;
        _view.rerollGoldButton.Object.IsOn = isNothingChosen && !isFirst;
        _view.buy.isPressable = _view.rerollAdButton.isPressable = !_isAdRunning;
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
        if (_stock is not { } stock)
            return;
        ShopItemRuntimeData place = stock.Places[index];
        if (!place.CanBeBought)
        {
            // The greeting replaces what the merchant has said about the chosen item, so nothing stays chosen.
            _selected = null;
            _view.Greet();
            Refresh();
            return;
        }
        if (_selected == index)
        {
            Buy(place, place.item, stock);
            return;
        }
        _selected = index;
        // A double click would otherwise buy the item before the player has read about it.
        _view.shopSlots[index].purchaseButton.DeafUntil = Clock.RealTime + Spends.UnseenSeconds;
        bool isHidden = place.item is Bless && KarmaHiddenBlessingWorld.ShouldHide;
        if (isHidden)
            _view.Greet();
        else
            _view.Say(place.item);
        Refresh();
    }

    void LayBack()
    {
        int? chosen = _selected;
        _selected = null;
        _view.Greet();
        Refresh();
        LeadKeysTo(chosen);
    }

    /// <summary>
    /// Keeps the frame of the keys at the goods. It would move to the way out otherwise, which appears where a button
    /// was.
    /// </summary>
    void LeadKeysTo(int? place)
    {
        if (place is { } there)
            KeyCursor.Instance.Offer(_view.shopSlots[there].purchaseButton);
    }

    void Buy(ShopItemRuntimeData place, Item item, ShopStock stock)
    {
        // An ad ends with new goods, which would replace a blessing that is bought but not yet on the board.
        if (_isAdRunning || _hero.Now is not { } hero)
            return;
        if (!ItemManager.Instance.SpendGold(PriceOf(place)))
        {
            _view.Refuse();
            return;
        }
        place.isSold = true;
        int? bought = _selected;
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
                $"{stock.Key}:bought:{stock.RerollCount}:{stock.Places.IndexOf(place)}"
            );
        stock.Keep();
        _view.Thank();
        Refresh();
        LeadKeysTo(bought);
        HandOver();
    }

    /// <summary>Lets the player lay the blessings that he has bought on his board.</summary>
    void HandOver()
    {
        bool isUnderWay = _handing is { HasEnded: false };
        if (!isUnderWay && _stock is { IsOwing: true })
            _handing = Run(Co_HandOver());
    }

    /// <summary>The stock is read anew each time, since the hero may have entered another room.</summary>
    IEnumerator Co_HandOver()
    {
        while (_stock is { } stock && stock.Places.Find(place => place.IsOwed) is { blessing: { } blessing } place)
        {
            if (!CanHandOver || GameManager.Instance.ActivePlayer is not { CurrentHp: > 0 } hero)
            {
                yield return null;
                continue;
            }
            bool hasEnded = false;
            PopupCanvasManager.Instance.blessBingoPopupController.Give(
                hero,
                blessing,
                laid: () =>
                {
                    place.blessing = null;
                    stock.Keep();
                },
                ended: _ => hasEnded = true
            );
            while (!hasEnded)
                yield return null;
        }
    }

    void RerollAfterAd()
    {
        if (ShopManager.Ads is not { } ads)
        {
            RerollForNothing();
            return;
        }
        if (_isAdRunning || _stock is not { RerollCount: 0, IsOwing: false } stock)
            return;
        _isAdRunning = true;
        Refresh();
        ads.ShowRewardedAd(
            AdPlacement.ShopMcReroll,
            () => End(() => Reroll(stock)),
            () => End(() => PopupCanvasManager.Instance.ShowSystemMessage("ad_load_failed")),
            () => End(null)
        );

        void End(Action? then)
        {
            if (!_isAdRunning)
                return;
            _isAdRunning = false;
            if (_stock == stock)
                then?.Invoke();
            Refresh();
        }
    }

    void RerollForNothing()
    {
        if (!_isAdRunning && _stock is { RerollCount: 0, IsOwing: false } stock)
            Reroll(stock);
    }

    void RerollForGold()
    {
        if (_isAdRunning || _stock is not { RerollCount: > 0, IsOwing: false } stock)
            return;
        if (ItemManager.Instance.SpendGold(goods.rerollGold))
            Reroll(stock);
        else
            _view.Refuse();
    }

    void Reroll(ShopStock stock)
    {
        _selected = null;
        stock.Reroll();
        // A hasty second press would replace the new goods, and cost gold, before the player has seen them.
        _view.rerollGoldButton.DeafUntil = Clock.RealTime + Spends.UnseenSeconds;
        _view.Greet();
        _view.ShowNewGoods();
        Refresh();
    }
}
