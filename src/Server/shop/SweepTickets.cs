namespace Server;

/// <summary>
/// Acceleration tickets, which are needed for sweeps: every player gets some each day, and can buy a few more for star
/// gems.
/// </summary>
sealed class SweepTickets
{
    const string Already = "ERR_PACKAGE_DAILY_SUPPLY_ALREADY_CLAIMED",
        NoMore = "ERR_SWEEP_TICKET_DAILY_LIMIT",
        TooExpensive = "ERR_NOT_ENOUGH_STARGEM",
        WrongNumber = "ERR_INVALID_QUANTITY",
        Reason = "sweep_ticket";
    const string Supply = "supply";

    /// <summary>
    /// The last day on which the free supply was taken, and the day to which the number of bought tickets belongs.
    /// </summary>
    public string supplyDay = "",
        boughtDay = "";
    public int bought;

    [Function("gameSweepTicketGetDailyEconomyStatus")]
    static SweepTicketDailyEconomyStatusResponse Get(Account account) =>
        new()
        {
            ok = true,
            packageDailyCanClaim = Of(account).supplyDay != ShopDay.Of(account),
            dailyTicketPurchaseCount = Of(account).bought,
            dailyTicketPurchaseRemaining = Left(account),
            dailyTicketPriceStarGem = account.Economy.accelerationTicketPrice,
            nextResetUtcMs = ShopDay.EndOf(account),
        };

    [Function("gameSweepTicketClaimPackageDailySupply", Again = nameof(TellAgain))]
    static SweepTicketEconomyMutationResponse TakeSupply(Account account, SweepTicketIdempotentRequest asked)
    {
        SweepTickets own = Of(account);
        string takenOn = ShopDay.In(asked.idempotencyKey);
        if (!PastDays.TryHave(account, Supply, ref own.supplyDay, ShopDay.Of(account), takenOn))
            return Refuse(account, Already);
        int gems = account.Economy.dailyStarGems,
            tickets = account.Economy.dailyAccelerationTickets;
        Rewards.Give(account, new() { item = ItemIDType.StarGem, count = gems });
        Rewards.Give(account, new() { item = ItemIDType.AccelerationTicket, count = tickets });
        return TellAgain(
            account,
            new()
            {
                ok = true,
                starGemAmount = gems,
                accelerationTicketAmount = tickets,
            }
        );
    }

    [Function("gameSweepTicketPurchaseDaily", Again = nameof(TellAgain))]
    static SweepTicketEconomyMutationResponse Buy(Account account, SweepTicketPurchaseRequest asked)
    {
        if (asked.quantity < 1)
            return Refuse(account, WrongNumber);
        if (asked.quantity > Left(account))
            return Refuse(account, NoMore);
        if (!Purse.TryChange(account, Purse.StarGem, -account.Economy.accelerationTicketPrice * asked.quantity, Reason))
            return Refuse(account, TooExpensive);
        Of(account).bought += asked.quantity;
        Rewards.Give(account, new() { item = ItemIDType.AccelerationTicket, count = asked.quantity });
        return TellAgain(account, new() { ok = true, accelerationTicketAmount = asked.quantity });
    }

    static SweepTicketEconomyMutationResponse Refuse(Account account, string error) =>
        TellAgain(account, new() { error = error });

    /// <summary>Fills in the current state, also when the answer is a repeated one.</summary>
    static SweepTicketEconomyMutationResponse TellAgain(Account account, SweepTicketEconomyMutationResponse answer)
    {
        answer.newStarGemBalance = Purse.Of(account)[Purse.StarGem];
        answer.newAccelerationTicketBalance = Rewards.CountOf(account, ItemIDType.AccelerationTicket);
        answer.packageDailyCanClaim = Of(account).supplyDay != ShopDay.Of(account);
        answer.dailyTicketPurchaseRemaining = Left(account);
        answer.nextResetUtcMs = ShopDay.EndOf(account);
        return answer;
    }

    static int Left(Account account) => Math.Max(0, account.Economy.accelerationTicketsADay - Of(account).bought);

    static SweepTickets Of(Account account)
    {
        SweepTickets own = account.Get<SweepTickets>();
        string today = ShopDay.Of(account);
        PastDays past = account.Get<PastDays>();
        past.Recall(Supply, ref own.supplyDay, today);
        if (own.boughtDay != today)
        {
            own.bought = past.Turn(nameof(SweepTickets), own.boughtDay, today, own.bought);
            own.boughtDay = today;
        }
        return own;
    }
}
