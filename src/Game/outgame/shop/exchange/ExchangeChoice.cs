using Engine;

namespace OutGame.Backend;

/// <summary>
/// Asks how many the player wants when he taps an offer. If he seems to have too little, the server is asked first,
/// since he may have earned more on another device.
/// </summary>
sealed class ExchangeChoice(ExchangeCatalogue exchange, ExchangeScales scales)
{
    const float WheelAfterSeconds = 0.35f,
        LongestWaitSeconds = 10;

    int _taps;
    bool _isWaiting;

    /// <summary>While one tap waits for an answer, others are ignored.</summary>
    public async Task Take(ExchangeSlot slot)
    {
        if (_isWaiting)
            return;
        // Remembered by its id: a refresh replaces the objects, and the slot may show another offer by then.
        string offer = slot.ExchangeId;
        int tap = ++_taps;
        scales.Weigh(slot.Reward);
        bool isCounted = IsPayable(offer) || await Count(offer);
        if (tap != _taps)
            return; // The screen was closed meanwhile.
        if (exchange.Find(offer) is not var (_, cost, reward) || cost.IsSoldOut)
            scales.Rest();
        else if (IsPayable(offer))
            Popups
                .Get<ExchangeConfirmPopupUI>()
                .PrepareAndOpen(offer, quantity => Make(offer, quantity), preferredQuantity: 1, scales.Rest);
        else
        {
            scales.Rest();
            if (isCounted)
            {
                Price.TellShortage(AccountItems.ItemOf(cost.ItemKey) ?? 0);
                // He can still read what he would get.
                PopupCanvasManager.Instance.OpenItemSubPopup(
                    ExchangeGoods.Find(AccountItems.ItemOf(reward.ItemKey)),
                    slot.Object.Get<Box>()
                );
            }
            else
                SystemMessages.Refuse(SystemMessages.Unreachable, SystemMessages.ShortSeconds);
        }
    }

    /// <summary>Forgets the tap, since the screen has closed.</summary>
    public void Drop()
    {
        _taps++;
        scales.Rest();
    }

    bool IsPayable(string offer) => exchange.Find(offer) is var (page, cost, _) && ExchangeFunds.CanPay(page, cost);

    async Task<bool> Make(string offer, int quantity) =>
        exchange.Find(offer) is var (_, cost, reward) && await ShopManager.Instance.Orders.Make(cost, reward, quantity);

    /// <summary>Asks the server how much the player has to pay with. False without an answer.</summary>
    async Task<bool> Count(string offer)
    {
        if (exchange.Find(offer) is not var (page, cost, _) || AccountItems.ItemOf(cost.ItemKey) is not { } coin)
            return true;
        _isWaiting = true;
        using var wait = new SlowWait(WheelAfterSeconds);
        try
        {
            Task<bool> answer = page.HasServerCurrencyBalance
                ? exchange.Refresh(force: true)
                : ExchangeFunds.Read(coin);
            var end = Task.Delay(TimeSpan.FromSeconds(LongestWaitSeconds), Game.Current.Clock);
            Task first = await Task.WhenAny(answer, end);
            return first == answer && await answer;
        }
        finally
        {
            _isWaiting = false;
        }
    }
}
