/*
 * Offers the day's acceleration tickets and shows how many are left, at what price, or that they
 * are sold out. Show redraws everything from DailyTickets, on enabling and whenever that raises
 * Changed. A press runs Choose, which first has the price checked and then opens the confirm
 * popup; the purchase itself is tickets.Buy, called from there.
 */
using Engine;
using OutGame.Backend;

/// <summary>A few acceleration tickets a day, for star gems.</summary>
public sealed class TicketOffer : Component
{
    public required Text title,
        left,
        price;
    public required PayButton buy;
    public required Box soldOut;

    static DailyTickets Tickets => ShopManager.Instance.Tickets;

    protected override void Created() => buy.WhenPressed(Choose);

    protected override void Enabled()
    {
        Tickets.Changed += Show;
        Show();
    }

    protected override void Disabled() => Tickets.Changed -= Show;

    void Show()
    {
        // Until the count is known, all tickets are taken as left, so the title starts at 0 used.
        // Later, 3 left of 5 reads as 2 of 5.
        int most = UserCurrencyManager.Rules.accelerationTicketsADay,
            count = Tickets.IsKnown ? Tickets.Left : most;
        title.WriteBy(() =>
            Game.Of<Texts>()
                .Format("shop.progress", ExchangeGoods.NameOf(ItemIDType.AccelerationTicket), most - count, most)
        );
        if (Tickets.IsKnown)
            left.Show("shop.left_today", count);
        else
            left.Show("UI_StatusSyncing_Info");
        price.Show("shop.gem_price", Tickets.Price);
        // An unknown count isn't sold out: the buy button stays in place, and the line above it
        // says that the count is being fetched.
        bool isSoldOut = Tickets.IsKnown && count < 1;
        buy.Object.IsOn = !isSoldOut;
        soldOut.Object.IsOn = isSoldOut;
        buy.Object.Need<Button>().isPressable = Tickets is { Left: > 0, IsBuying: false };
    }

    /// <summary>Asks how many tickets the player wants.</summary>
    async Task Choose()
    {
        DailyTickets tickets = Tickets;
        // Price and count are held as they were at the press. The condition below fails once
        // either differs, another purchase runs or the offer is inactive, so the popup isn't
        // opened with outdated numbers.
        int price = tickets.Price,
            left = tickets.Left;
        bool canPay = await new Price(ItemIDType.StarGem, price).CanBePaid(
            () => IsActive && !tickets.IsBuying && tickets.Price == price && tickets.Left == left,
            isUnheard: DailyTickets.Unheard > 0
        );
        if (!canPay)
            return;
        ItemDatabase items = DataManager.Instance.ItemDB;
        // Both are in the game's content.
        Item coin = items.GetItemByID((int)ItemIDType.StarGem)!,
            ticket = items.GetItemByID((int)ItemIDType.AccelerationTicket)!;
        Popups
            .Get<ExchangeConfirmPopupUI>()
            .PrepareAndOpenDirectPurchase(
                coin,
                ticket,
                price,
                UserCurrencyManager.Instance.StarGem,
                left,
                tickets.Buy,
                unheard: static () => DailyTickets.Unheard
            );
    }
}
