namespace Server;

/// <summary>
/// Pays for a stage that was cleared before, without a run. It costs a ticket besides the satiety, and a first clear is
/// none of it.
/// </summary>
static class CampaignSweeps
{
    const string NotCleared = "ERR_NOT_CLEARED",
        NoTicket = "ERR_NOT_ENOUGH_TICKETS",
        NotYet = "ERR_NORMAL_STAGE_LOCKED";

    /// <summary>A stake above this is for members.</summary>
    const int HighestForAll = 2;

    [Function("campaignSweep", Again = nameof(TellAgain))]
    static CampaignSweepResponse Sweep(Account account, CampaignSweepRequest asked)
    {
        var answer = new CampaignSweepResponse { route = asked.route, grantedRewards = [] };
        if (
            asked.route is not { } route
            || Campaign.Find(account, route) is not { } stage
            || !Campaign.IsCleared(account, route)
        )
            return Refuse(NotCleared);
        StaminaRules rules = account.Economy.stamina;
        int multiplier = Math.Clamp(asked.rewardMultiplier, 1, rules.highestMultiplier);
        if (multiplier > 1 && Campaign.HighestNormal(account) + 1 < rules.multipliersFromStage)
            return Refuse(NotYet);
        if (multiplier > HighestForAll && !account.IsDeveloper && !Memberships.IsActive(account, Membership.Fullness))
            return Refuse(EventEntries.NoMember);
        if (Rewards.CountOf(account, ItemIDType.AccelerationTicket) < 1)
            return Refuse(NoTicket);
        int price = rules.runCost * multiplier;
        if (!Stamina.Of(account).TrySpend(price))
            return Refuse(Runs.NotEnoughStamina);
        Inventory.Of(account).Add(ItemIDType.AccelerationTicket, -1);
        if (asked.clearOrphanedActiveRun)
            Journey.Of(account).GiveUpAll(account);
        float scale = Campaign.Scale(account, route);
        int seeds = Campaign.StarSeeds(
            account,
            new()
            {
                route = route,
                multiplier = multiplier,
                scale = scale,
            },
            stage.totalFloors
        );
        answer.ok = true;
        answer.rewardMultiplier = multiplier;
        answer.rewardScale = scale;
        answer.satietyCost = price;
        answer.grantedRewards.Add(EventRewards.Give(account, ItemIDType.StarSeed, seeds));
        return TellAgain(account, answer);

        CampaignSweepResponse Refuse(string error)
        {
            answer.error = error;
            return TellAgain(account, answer);
        }
    }

    /// <summary>An answer tells what is left now, also when it is repeated.</summary>
    static CampaignSweepResponse TellAgain(Account account, CampaignSweepResponse answer)
    {
        WalletSatietyResponse now = Stamina.Tell<WalletSatietyResponse>(account);
        answer.satiety = now.satiety;
        answer.satietyRegenTimer = now.satietyRegenTimer;
        answer.maxSatiety = now.maxSatiety;
        answer.lastSaveTimeTicks = now.lastSaveTimeTicks;
        answer.dailyAdChargeCount = now.dailyAdChargeCount;
        answer.dailyGemChargeCount = now.dailyGemChargeCount;
        answer.lastSatietyChargeDate = now.lastSatietyChargeDate;
        answer.achievementLifetimeSatietySpent = now.achievementLifetimeSatietySpent;
        answer.goldenKey = now.goldenKey;
        answer.dimensionKey = now.dimensionKey;
        answer.rootKey = now.rootKey;
        answer.accelerationTicketBalanceAfter = Rewards.CountOf(account, ItemIDType.AccelerationTicket);
        answer.starSeedBalanceAfter = Purse.Of(account)[Purse.StarSeed];
        return answer;
    }
}
