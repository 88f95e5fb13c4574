/// <summary>What the honest bot gets without playing, and what it makes of that.</summary>
sealed class BotGifts(HonestBot bot)
{
    /// <summary>All that the server gives by itself, and what can be had for it.</summary>
    public async Task Take()
    {
        // Comes before the list is read, so that whatever this call puts into the mailbox is
        // claimed in the same pass.
        await bot.Player.Ask<MembershipEnsureDailyMailResponse>("gameMembershipEnsureDailyMail");
        foreach (MailboxBackendEntry mail in (await bot.Player.Ask<MailListResponse>("mailListMailbox")).entries)
        {
            MailClaimResponse claimed = await bot.Player.Ask<MailClaimResponse>(
                "gameMailClaimMail",
                new MailClaimRequest { mailId = mail.mailId, idempotencyKey = bot.Key("mail") }
            );
            // Only what the answer lists is booked as earned; the letter's own listing is not used
            // for that.
            foreach (MailGrantedRewardDto gift in claimed.rewards)
                bot.Add(gift.itemId, gift.count);
        }
        DailyOverviewResponse days = await bot.Player.Ask<DailyOverviewResponse>("dailyGetOverview");
        foreach (DailyStatusEntryFb season in days.seasons.Where(static season => season.canClaimToday))
        {
            DailyClaimResponse gift = await bot.Player.Ask<DailyClaimResponse>(
                "dailyClaimReward",
                new DailyClaimRequest
                {
                    seasonId = season.seasonId,
                    day = season.currentDay,
                    idempotencyKey = bot.Key("gift"),
                }
            );
            bot.Expect(gift.ok, gift.error);
            foreach (DailyRewardEntryFb reward in gift.rewards)
                bot.Add(reward.itemId, reward.count);
        }
        // Read after the gifts are claimed, so that chocolate out of a letter or a daily reward is
        // eaten too.
        Dictionary<string, long> own = await bot.Own();
        // Both kinds are eaten in one request: 2 plain and 3 timed ones ask for 5. With none at
        // all, no request is sent.
        if (own["chocolate"] + own["timed_chocolate"] is > 0 and var chocolates)
            await bot.Player.Ask<ChocolateUseResponse>(
                "walletUseChocolate",
                new ChocolateUseRequest
                {
                    count = (int)chocolates,
                    mode = "auto",
                    idempotencyKey = bot.Key("eat"),
                }
            );
        // Stands last because the gifts claimed above may be what pays for an offer.
        await Exchange();
    }

    /// <summary>All that the day still allows, as far as it can be paid.</summary>
    public async Task Exchange()
    {
        ShopExchangeShopConfigResponse shop = await bot.Player.Ask<ShopExchangeShopConfigResponse>(
            "gameShopGetExchangeShopConfig",
            new ShopExchangeShopConfigRequest()
        );
        foreach (
            ShopExchangeShopItemFb gain in shop
                .pages.SelectMany(static page => page.rewardItems)
                .Where(static gain => gain.canPurchase)
        )
        {
            // Asks for the whole remaining count at once. A refusal is not put into Refusals,
            // since an offer that cannot be paid is no surprise here.
            ShopExecuteExchangeResponseFb answer = await bot.Player.Ask<ShopExecuteExchangeResponseFb>(
                "gameShopExecuteExchange",
                new ShopExecuteExchangeRequestFb
                {
                    exchangeId = gain.exchangeId,
                    quantity = gain.remainingPurchaseCount,
                    idempotencyKey = bot.Key("exchange"),
                }
            );
            // An offer of 5 pieces with 3 purchases left books 15. The price is not taken off,
            // because Earned counts what was ever had and not what is left.
            if (answer.ok)
                bot.Add(gain.itemKey, (long)gain.amount * gain.remainingPurchaseCount);
        }
    }
}
