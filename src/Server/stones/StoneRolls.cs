/*
 * Rerolling takes two requests: Charge takes the shards and notes the number of locked options in
 * paidRolls of Stones, then Apply checks the options that the device rolled against that note and
 * stores them. Promote needs no payment here, but a sufficient state of the stone, including its
 * rerollCount, which Charge raises. Each handler makes its checks before it changes the stone, and
 * answers through Stones with the full list, whether it refuses or not.
 */
namespace Server;

/// <summary>
/// Rerolls the options of stones, and raises a stone to the next rarity, which adds an option. The device rolls them,
/// and the server checks that the result is possible.
/// </summary>
static class StoneRolls
{
    /// <summary>
    /// Sent as the error of an answer. Stones.Tell sets ok to false for any text that isn't empty.
    /// </summary>
    const string NoSuchRoll = "ERR_INVALID_LOCK",
        NotPaid = "ERR_REROLL_NOT_CHARGED",
        NotReady = "ERR_PROMOTE_NOT_READY",
        TooDear = "ERR_NOT_ENOUGH_CURRENCY";

    /// <summary>Whether a stone of this rarity can have this option.</summary>
    public static bool IsPossible(Account account, ItemRarity stone, StoneSubOptionEntryFb option) =>
        SettingsOf(account) is { SubOptionPool: { } pool } settings
        && pool.CanHaveRolled(
            stone,
            settings,
            new()
            {
                optionKey = option.optionKey,
                statType = (StatType)option.statType,
                modifierType = (ModifierType)option.modifierType,
                optionRarity = (ItemRarity)option.optionRarity,
                value = option.value,
            }
        );

    [Function("stoneRerollCharge", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse Charge(Account account, StoneRerollChargeRequest asked)
    {
        Stones own = Stones.Of(account);
        if (own.Find(asked.instanceId) is not { } stone)
            return Stones.Tell(account, Stones.NotYours);
        // The price depends on the rarity and on how many options stay locked, so the device must
        // name that number before it rolls.
        int price = SettingsOf(account).GetRerollCost((ItemRarity)stone.rarity, asked.lockedCount);
        // At least one option must be unlocked, or there would be nothing to reroll.
        if (price <= 0 || asked.lockedCount >= stone.subOptions.Count)
            return Stones.Tell(account, NoSuchRoll);
        if (!Rewards.TryTake(account, ItemIDType.StoneShard, price, "stone_reroll"))
            return Stones.Tell(account, TooDear);
        // The reroll counts towards the promotion once it is paid, even if no result is ever
        // applied.
        stone.rerollCount++;
        // Apply needs this entry. Another charge before that replaces it, so a stone has at most
        // one open reroll.
        own.paidRolls[stone.instanceId] = asked.lockedCount;
        StoneMutationResponse answer = Stones.Changed(account);
        answer.costCharged = price;
        return answer;
    }

    [Function("stoneRerollApply", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse Apply(Account account, StoneRerollApplyRequest asked)
    {
        Stones own = Stones.Of(account);
        if (own.Find(asked.instanceId) is not { } stone)
            return Stones.Tell(account, Stones.NotYours);
        if (!own.paidRolls.TryGetValue(stone.instanceId, out int locked))
            return Stones.Tell(account, NotPaid);
        // The equal lengths let the loop below use one index for all three lists. With three
        // options and one paid lock, a mask of true, false, false passes, but true, true, false is
        // refused.
        if (
            asked.subOptions.Count != stone.subOptions.Count
            || asked.lockedMask.Count != stone.subOptions.Count
            || asked.lockedMask.Count(static isLocked => isLocked) != locked
        )
            return Stones.Tell(account, NoSuchRoll);
        for (int place = 0; place < stone.subOptions.Count; place++)
        {
            // A locked option must come back unchanged; any other must be possible for the stone's
            // current rarity.
            bool isRight = asked.lockedMask[place]
                ? IsSame(stone.subOptions[place], asked.subOptions[place])
                : IsPossible(account, (ItemRarity)stone.rarity, asked.subOptions[place]);
            if (!isRight)
                return Stones.Tell(account, Stones.NoSuchOption);
        }
        // Removed only after all options have passed, so a refused result leaves the paid reroll
        // open, while an accepted one can't be followed by a second for the same payment.
        own.paidRolls.Remove(stone.instanceId);
        stone.subOptions = asked.subOptions;
        return Stones.Changed(account);
    }

    [Function("stonePromote", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse Promote(Account account, StonePromoteRequest asked)
    {
        Stones own = Stones.Of(account);
        if (own.Find(asked.instanceId) is not { } stone)
            return Stones.Tell(account, Stones.NotYours);
        var rarity = (ItemRarity)stone.rarity;
        if (!StonePromotion.IsReady(rarity, stone.rerollCount, stone.subOptions.Count))
            return Stones.Tell(account, NotReady);
        ItemRarity next = StonePromotion.Of(rarity).Next;
        // Checked against the next rarity, since the stone has that one when the option is added.
        if (!IsPossible(account, next, asked.newSubOption))
            return Stones.Tell(account, Stones.NoSuchOption);
        stone.rarity = (int)next;
        stone.itemId = StonePromotion.ItemIdOf(next);
        stone.rerollCount = 0;
        stone.optionLocks = [.. new bool[StoneSettings.LockedOptions]];
        stone.subOptions.Add(asked.newSubOption);
        // An open reroll was paid at the price of the old rarity and for one option fewer, so it
        // ends here.
        own.paidRolls.Remove(stone.instanceId);
        return Stones.Changed(account);
    }

    static bool IsSame(StoneSubOptionEntryFb one, StoneSubOptionEntryFb other) =>
        one.optionKey == other.optionKey
        && one.statType == other.statType
        && one.modifierType == other.modifierType
        && one.optionRarity == other.optionRarity
        && one.value == other.value;

    /// <inheritdoc cref="Stones.TellNow"/>
    static StoneMutationResponse TellNow(Account account, StoneMutationResponse first) =>
        Stones.TellNow(account, first);

    static StoneSettings SettingsOf(Account account) => account.Content.Get<StoneSettings>(StoneSettings.ResourceName);
}
