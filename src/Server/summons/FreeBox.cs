namespace Server;

/// <summary>
/// A free box that can be opened a few times a day, with a waiting time in between. During the waiting time it can be
/// opened by watching an advertisement.
/// </summary>
sealed class FreeBox
{
    const string NoneLeft = "ERR_FREE_GACHA_DAILY_LIMIT",
        Resting = "ERR_FREE_GACHA_COOLDOWN",
        IsReady = "ERR_FREE_GACHA_FREE_READY";

    /// <summary>
    /// When the box was last opened without an advertisement, in milliseconds since 1970. The waiting time starts then.
    /// </summary>
    public long openedMs;
    public string day = "";
    public int openedToday;
    public bool wasEverOpened;

    [Function("gachaGetFreeStatus")]
    static GachaFreeStatusResponse Get(Account account)
    {
        FreeBox own = Of(account);
        EquipmentSummons summons = account.Get<EquipmentSummons>();
        SummonOdds odds = EquipmentSummons.OddsOf(account);
        int left = Math.Max(0, account.Economy.freeBoxesADay - own.openedToday);
        long restedMs = Math.Max(own.RestedMs(account), account.NowMs);
        return new()
        {
            lastFreeGachaAtMs = own.openedMs,
            nextFreeAvailableAtMs = restedMs,
            isAvailable = left > 0 && restedMs <= account.NowMs,
            opensUsedToday = own.openedToday,
            opensRemainingToday = left,
            cooldownSeconds = (int)(account.Economy.freeBoxRestHours * 3600),
            equipmentPityCount = summons.towardsSure,
            equipmentPityTarget = odds.sureAfter,
            equipmentPickupEventCount = summons.towardsChoice,
            equipmentPickupEventTarget = odds.choiceAfter,
            equipmentPaidRollLifetimeCount = summons.paidDraws,
        };
    }

    public static GachaRollResponse Open(Account account, bool viaAd)
    {
        FreeBox own = Of(account);
        if (own.openedToday >= account.Economy.freeBoxesADay)
            return new() { error = NoneLeft };
        bool rests = own.RestedMs(account) > account.NowMs;
        if (rests != viaAd)
            return new() { error = rests ? Resting : IsReady };
        FreeBoxChances box = EquipmentSummons.OddsOf(account).freeBox;
        // The first box always contains equipment, since a tutorial has the player put it on.
        Gift? gift = own.wasEverOpened
            ? Dice.Pick<Gift?>([.. box.gifts.Select(static gift => (gift.gift, gift.of100)), (null, box.PiecesOf100)])
            : null;
        own.openedToday++;
        own.wasEverOpened = true;
        if (!viaAd)
            own.openedMs = account.NowMs;
        if (gift is null)
            return new()
            {
                ok = true,
                results = [EquipmentSummons.Line(account, DrawnEquipment.Draw(account, box.equipment))],
            };
        Rewards.Give(account, gift);
        return new()
        {
            ok = true,
            results =
            [
                new()
                {
                    itemId = (int)gift.item,
                    rewardType = "Currency",
                    rewardKey = Rewards.NameOf(gift.item),
                    amount = gift.count,
                },
            ],
        };
    }

    static FreeBox Of(Account account)
    {
        FreeBox own = account.Get<FreeBox>();
        string today = ShopDay.Of(account);
        if (own.day != today)
        {
            own.openedToday = account.Get<PastDays>().Turn(nameof(FreeBox), own.day, today, own.openedToday);
            own.day = today;
        }
        return own;
    }

    /// <summary>
    /// When the waiting time ends. There is none if the box seems to have been opened in the future, because the clock
    /// was ahead then.
    /// </summary>
    long RestedMs(Account account) =>
        openedMs > account.NowMs ? 0 : openedMs + (long)(account.Economy.freeBoxRestHours * 3_600_000);
}
