/*
 * Pays out the star seeds of a stage that was cleared before, in exchange for stamina and one
 * ticket. The request passes through the refusals first, and spending the stamina is the last step
 * that can refuse; the ticket is taken and the seeds are given only after it. Refused and
 * successful answers both go through the method that writes the current balances, which is also
 * named as the one for repeated requests.
 */
namespace Server;

/// <summary>
/// A sweep gives the reward of a cleared stage without a run. It costs a ticket besides the stamina, and never includes
/// the rewards for a first clear.
/// </summary>
static class CampaignSweeps
{
    const string NotCleared = "ERR_NOT_CLEARED",
        NoTicket = "ERR_NOT_ENOUGH_TICKETS",
        NotYet = "ERR_NORMAL_STAGE_LOCKED";

    [Function("campaignSweep", Again = nameof(TellAgain))]
    static CampaignSweepResponse Sweep(Account account, CampaignSweepRequest asked)
    {
        // Made before the checks because Refuse writes its error into the same object, so a
        // refusal still carries the route, an empty reward list and the balances.
        var answer = new CampaignSweepResponse { route = asked.route, grantedRewards = [] };
        if (
            asked.route is not { } route
            || Chapters.FindStage(account, route) is not { } stage
            || !Campaign.IsCleared(account, route)
        )
            return Refuse(NotCleared);
        StaminaRules rules = account.Economy.stamina;
        int multiplier = rules.Limit(asked.rewardMultiplier);
        // This has to come before the stamina is spent, or a player without a ticket would lose
        // stamina for nothing.
        if (Refusal(account, rules.StakeFor(multiplier)) is { } problem)
            return Refuse(problem);
        int price = rules.PriceOf(multiplier);
        if (!Stamina.TrySpend(account, price))
            return Refuse(Runs.NotEnoughStamina);
        // One ticket is taken whatever the multiplier is; Refusal has made sure that there is at
        // least one.
        Inventory.Of(account).Add(ItemIDType.AccelerationTicket, -1);
        if (asked.clearOrphanedActiveRun)
            Journey.Of(account).EndAll(account);
        float scale = Campaign.Scale(account, route);
        // The amount is worked out from an object filled only for this call, with all floors of
        // the stage counted, since a sweep has no floors played of its own.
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

    /// <summary>Why the player can't sweep with this stake; null if it is possible.</summary>
    static string? Refusal(Account account, Stake stake)
    {
        // The next stage after the highest one counts as reached: with fromStage 10, a highest
        // stage of 9 passes and 8 is refused.
        if (Campaign.HighestNormal(account) + 1 < stake.fromStage)
            return NotYet;
        if (stake.isForMembers && !account.IsDeveloper && !Memberships.IsActive(account, Membership.Fullness))
            return EntryPrices.NoMember;
        return Rewards.CountOf(account, ItemIDType.AccelerationTicket) < 1 ? NoTicket : null;
    }

    /// <summary>Fills in the current balances, also when the answer is a repeated one.</summary>
    static CampaignSweepResponse TellAgain(Account account, CampaignSweepResponse answer)
    {
        // The stamina values are taken from a wallet answer and copied field by field, since the
        // sweep has an answer type of its own.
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
