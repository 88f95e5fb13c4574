/*
 * Reports whether the day's gift can be taken, and pays it out. Both requests load the record
 * through Of, which lets PastDays adjust the stored day before it is compared with the current
 * shop day. Claim leaves the decision to PastDays, and gives the gems and tickets only after it
 * agrees; the stored time is just for display.
 */
namespace Server;

/// <summary>Star gems and a ticket that every player can take once a day.</summary>
sealed class DailyGems
{
    const string Already = "ERR_ALREADY_CLAIMED";

    /// <summary>The last shop day on which they were taken.</summary>
    public string day = "";

    /// <summary>When they were last taken, in milliseconds since 1970.</summary>
    public long takenMs;

    [Function("membershipGetDailyStarGemStatus")]
    static MembershipDailyStarGemStatusResponse Get(Account account)
    {
        DailyGems gems = Of(account);
        bool canClaim = gems.day != ShopDay.Of(account);
        // While the gift can be taken, the next time is now, so the remaining seconds come out as
        // 0; otherwise they run to the end of the shop day.
        long next = canClaim ? account.NowMs : ShopDay.EndOf(account);
        return new()
        {
            ok = true,
            canClaim = canClaim,
            lastClaimTimeTicks = gems.takenMs > 0 ? Ticks(gems.takenMs) : 0,
            nextAvailableUtcTicks = Ticks(next),
            remainingSeconds = (next - account.NowMs) / 1000.0,
        };
    }

    [Function("gameMembershipClaimDailyStarGem")]
    static MembershipClaimDailyStarGemResponse Claim(Account account, MembershipClaimDailyStarGemRequest asked)
    {
        DailyGems gems = Of(account);
        string takenOn = ShopDay.In(asked.idempotencyKey);
        // The day comes from the request's key, not from the clock, and is passed next to the
        // current one. A refusal returns before takenMs changes or anything is given.
        if (!PastDays.TryHave(account, nameof(DailyGems), ref gems.day, ShopDay.Of(account), takenOn))
            return new()
            {
                error = Already,
                newStarGemBalance = Purse.Of(account)[Purse.StarGem],
                newAccelerationTicketBalance = Rewards.CountOf(account, ItemIDType.AccelerationTicket),
            };
        gems.takenMs = account.NowMs;
        int count = account.Economy.dailyStarGems,
            tickets = account.Economy.dailyAccelerationTickets;
        return new()
        {
            ok = true,
            starGemAmount = count,
            newStarGemBalance = Rewards.Give(account, new() { item = ItemIDType.StarGem, count = count }).finalCount,
            accelerationTicketAmount = tickets,
            newAccelerationTicketBalance = Rewards
                .Give(account, new() { item = ItemIDType.AccelerationTicket, count = tickets })
                .finalCount,
        };
    }

    static DailyGems Of(Account account)
    {
        DailyGems gems = account.Get<DailyGems>();
        account.Get<PastDays>().Recall(nameof(DailyGems), ref gems.day, ShopDay.Of(account));
        return gems;
    }

    /// <summary>
    /// Ticks count from the year 1, so 0 ms would become a date in 1970. Get therefore sends a
    /// plain 0 if nothing was taken yet.
    /// </summary>
    static long Ticks(long ms) => DateTimeOffset.FromUnixTimeMilliseconds(ms).UtcTicks;
}
