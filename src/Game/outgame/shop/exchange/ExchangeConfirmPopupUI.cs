using Audio.SFX;
using Engine;
using OutGame.Backend;

/// <summary>
/// Asks how many of an offer the player wants: at most as many as he can pay and as are left. It serves the exchange
/// and all other screens that sell by the piece.
/// </summary>
public sealed class ExchangeConfirmPopupUI : PopupUI
{
    public required Text titleText,
        ownedRewardAmountText,
        about,
        quantityText,
        remainQuantityText,
        confirmLabel;
    public required Image thing;
    public required Button minButton,
        minusButton,
        plusButton,
        maxButton;
    public required PayButton confirmButton;

    /// <summary>What is being asked. Null while the popup is closed.</summary>
    Question? _question;

    /// <summary>The offer as it was shown last.</summary>
    Offer? _offer;

    public int Quantity { get; private set; }

    /// <summary>Whether another screen than the exchange sells it.</summary>
    public bool IsDirectPurchase => _question is { IsDirect: true };

    /// <param name="onConfirmAsync">Gets the number. If it answers false, the question stays open.</param>
    /// <param name="closed">Called at the end, whatever the player has answered.</param>
    public void PrepareAndOpen(
        string exchangeId,
        Func<int, Task<bool>> onConfirmAsync,
        int preferredQuantity,
        Action? closed = null
    ) => Ask(new(() => OfferOf(exchangeId), onConfirmAsync, closed), preferredQuantity);

    /// <param name="ownedCostAmount">
    /// As the other screen knows it; what is earned or spent meanwhile counts too.
    /// </param>
    /// <param name="remainingPurchaseCount">The largest number stands for no limit.</param>
    /// <param name="unheard">
    /// How many were asked for without an answer. They may be paid, so he can ask for them again whatever he has left.
    /// </param>
    public void PrepareAndOpenDirectPurchase(
        Item costItem,
        Item rewardItem,
        int unitCost,
        int ownedCostAmount,
        int remainingPurchaseCount,
        Func<int, Task<bool>> onConfirmAsync,
        int preferredQuantity = 1,
        int maxSelectableQuantity = int.MaxValue,
        Func<int>? unheard = null
    )
    {
        var coin = (ItemIDType)costItem.itemID;
        int before = ItemManager.Instance.GetItemCount(coin);
        Ask(new(OfferNow, onConfirmAsync, Closed: null, IsDirect: true), preferredQuantity);

        // Code that builds on the game may pass numbers that make no sense.
        Offer OfferNow() =>
            new(
                coin,
                Price: Math.Max(1, unitCost),
                Reward: (ItemIDType)rewardItem.itemID,
                RewardAmount: 1,
                Owned: ownedCostAmount + ItemManager.Instance.GetItemCount(coin) - before,
                Left: remainingPurchaseCount == int.MaxValue ? null : Math.Max(0, remainingPurchaseCount),
                AtOnce: Math.Max(1, maxSelectableQuantity),
                Unheard: unheard?.Invoke() ?? 0
            );
    }

    protected override void Created()
    {
        base.Created();
        minButton.Authored += () => Choose(1);
        minusButton.Authored += () => Choose(Quantity - 1);
        plusButton.Authored += () => Choose(Quantity + 1);
        maxButton.Authored += () => Choose(int.MaxValue);
        confirmButton.WhenPressed(Confirm);
    }

    protected override void Enabled()
    {
        base.Enabled();
        ShopManager.Instance.Exchange.Changed += Refresh;
        ItemManager.Instance.OnItemCountChanged += OnItemCountChanged;
    }

    protected override void Disabled()
    {
        ShopManager.Instance.Exchange.Changed -= Refresh;
        ItemManager.Instance.OnItemCountChanged -= OnItemCountChanged;
        base.Disabled();
    }

    protected override void Dismissed()
    {
        Question? ended = _question;
        _question = null;
        ended?.Closed?.Invoke();
    }

    void Ask(Question question, int quantity)
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        if (!CanAsk(question))
        {
            question.Closed?.Invoke();
            return;
        }
        OpenWith(() =>
        {
            _question = question;
            Quantity = quantity;
            Refresh();
        });
    }

    /// <summary>
    /// Whether the player can buy at least one. If not, he is told why, unless the offer has just gone.
    /// </summary>
    bool CanAsk(Question question)
    {
        if (confirmButton.IsWaiting)
        {
            // The last purchase is still being paid.
            SystemMessages.Refuse("UI_StatusSyncing_Info", SystemMessages.ShortSeconds);
            return false;
        }
        if (question.Find() is not { } offer)
            return false;
        if (offer.Most < 1)
            Price.TellShortage(offer.Coin);
        return offer.Most >= 1;
    }

    /// <summary>What is asked about an offer. Null when it can't be had any more.</summary>
    static Offer? OfferOf(string exchangeId)
    {
        if (
            ShopManager.Instance.Exchange.Find(exchangeId) is not var (page, cost, reward)
            || cost.IsSoldOut
            || !page.IsOpen
            || AccountItems.ItemOf(cost.ItemKey) is not { } coin
        )
            return null;
        return new(
            coin,
            cost.Amount,
            AccountItems.ItemOf(reward.ItemKey) ?? 0,
            reward.Amount,
            ExchangeFunds.SpendableOn(page, coin),
            cost.Left,
            IsForRound: ExchangeCatalogue.IsForRound(exchangeId)
        );
    }

    void Choose(int quantity)
    {
        Quantity = quantity;
        Refresh();
    }

    void OnItemCountChanged(ItemIDType item, int count)
    {
        if (item == _offer?.Coin || item == _offer?.Reward)
            Refresh();
    }

    void Refresh()
    {
        if (_question is not { } question)
            return;
        if (question.Find() is not { } offer)
        {
            // While the last one is being paid, the question stays until the answer.
            if (!confirmButton.IsWaiting)
                Close();
            return;
        }
        _offer = offer;
        Quantity = Math.Clamp(Quantity, 1, Math.Max(1, offer.Most));
        long total = (long)offer.Price * Quantity;
        thing.picture = ExchangeGoods.PictureOf(offer.Reward);
        titleText.WriteBy(() => ExchangeGoods.NameOf(offer.Reward, (long)offer.RewardAmount * Quantity));
        about.WriteBy(() => UiLocalizationHelper.Read(ExchangeGoods.Find(offer.Reward)?.localizedDescription) ?? "");
        ownedRewardAmountText.Show("UI_CurrentlyOwn_Name", ExchangeFunds.Shown(offer.Reward));
        quantityText.Value = AnimatedCurrencyDisplay.FormatNumber(Quantity);
        remainQuantityText.Object.IsOn = offer.Left is not null;
        if (offer.Left is { } left)
            remainQuantityText.Show(offer.LeftWords, left);
        confirmLabel.WriteBy(() => Game.Of<Texts>().Format("exchange.confirm", ExchangeGoods.Sum(offer.Coin, total)));
        minButton.isPressable = minusButton.isPressable = Quantity > 1;
        plusButton.isPressable = maxButton.isPressable = Quantity < offer.Most;
        confirmButton.Object.Need<Button>().isPressable = offer.Most > 0;
    }

    async Task Confirm()
    {
        if (_question is not { } question)
            return;
        bool isDone = await question.Confirm(Quantity);
        if (!IsAlive)
            return;
        if (isDone || question.Find() is null)
            Close();
        else
            Refresh();
    }

    /// <param name="Find">Finds the offer as it is now. Null once it is gone.</param>
    /// <param name="Confirm">Buys the chosen number. False when nothing was bought.</param>
    /// <param name="Closed">Called once, when the popup has closed or could not open.</param>
    sealed record Question(Func<Offer?> Find, Func<int, Task<bool>> Confirm, Action? Closed, bool IsDirect = false);

    /// <param name="Owned">How much the player has to pay with.</param>
    /// <param name="Left">Null without a limit.</param>
    /// <param name="AtOnce">How many can be chosen at most.</param>
    /// <param name="Unheard">How many may be paid already.</param>
    sealed record Offer(
        ItemIDType Coin,
        int Price,
        ItemIDType Reward,
        int RewardAmount,
        int Owned,
        int? Left,
        int AtOnce = int.MaxValue,
        bool IsForRound = false,
        int Unheard = 0
    )
    {
        public string LeftWords => IsForRound ? "UI_RemainingQuantity" : "exchange.left_today";
        public int Most => Math.Min(Math.Max(Owned / Price, Unheard), Math.Min(Left ?? int.MaxValue, AtOnce));
    }
}
