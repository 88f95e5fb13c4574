namespace Server;

/// <summary>
/// A sweep gives the reward for a special mode's level that was won before, without a run. It costs a ticket besides
/// the keys.
/// </summary>
static class EventSweeps
{
    const string NotWon = "ERR_NOT_CLEARED",
        NoTicket = "ERR_NOT_ENOUGH_TICKETS";

    [Function("gameEventSweep", Again = nameof(TellAgain))]
    static EventSweepResponse Sweep(Account account, EventSweepRequest asked)
    {
        var answer = new EventSweepResponse
        {
            mode = asked.mode,
            level = asked.level,
            grantedRewards = [],
        };
        if (EntryPrices.PriceOf(account, asked.mode) is not { } price || !ModeProgress.IsOpen(account, price.mode))
            return Refuse(EntryPrices.NoSuchMode);
        // The content may have fewer levels now than when the player won this one.
        if (
            !ModeProgress.HasWon(account, price.mode, asked.level)
            || ModeProgress.Rewards(account, price.mode, asked.level) is not { Count: > 0 } rewards
        )
            return Refuse(NotWon);
        int multiplier = Math.Clamp(asked.rewardMultiplier, 1, ModeEntry.HighestMultiplier);
        if (!EntryPrices.IsAllowed(account, multiplier))
            return Refuse(EntryPrices.NoMember);
        if (Rewards.CountOf(account, ItemIDType.AccelerationTicket) < 1)
            return Refuse(NoTicket);
        if (!EntryPrices.TryCharge(account, price, multiplier, out int keys, out _))
            return Refuse(EntryPrices.NotEnough);
        Inventory.Of(account).Add(ItemIDType.AccelerationTicket, -1);
        ModeBoost? boost = Boosts.Find(account, price.mode);
        answer.ok = true;
        answer.rewardMultiplier = multiplier;
        answer.entryCostType = price.key;
        answer.entryCostAmount = keys;
        answer.eventRewardMultiplier = boost?.rewardMultiplier ?? 1;
        answer.eventRewardBoostId = boost?.Name ?? "";
        answer.grantedRewards = EventRewards.Give(account, rewards, multiplier * answer.eventRewardMultiplier);
        return TellAgain(account, answer);

        EventSweepResponse Refuse(string error)
        {
            answer.error = error;
            return TellAgain(account, answer);
        }
    }

    /// <summary>Fills in the current balances, also when the answer is a repeated one.</summary>
    static EventSweepResponse TellAgain(Account account, EventSweepResponse answer)
    {
        Purse purse = Purse.Of(account);
        answer.goldenKey = purse[Purse.GoldenKey];
        answer.dimensionKey = purse[Purse.DimensionKey];
        answer.rootKey = purse[Purse.RootKey];
        answer.accelerationTicketBalanceAfter = Rewards.CountOf(account, ItemIDType.AccelerationTicket);
        if (answer.entryCostType.Length > 0)
            answer.dailyEventModeAdEntryCountAfter = AdvertisementCounts.EntriesOf(account, answer.entryCostType);
        return answer;
    }
}
