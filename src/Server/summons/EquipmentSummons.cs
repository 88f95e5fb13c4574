/*
 * Sells random equipment for crystal stones and keeps, for each account, the counters that lead to
 * a guaranteed piece and to a chosen one. Draw checks the request, takes the price for all draws
 * at once and then calls DrawNext for each, which moves the counters and picks the piece. Choose
 * spends the counter that DrawNext filled. Both end in TellNow, which overwrites balances and
 * counters with the current ones but leaves ok, error and the results alone. A free opening goes
 * to FreeBox instead.
 */
namespace Server;

/// <summary>
/// Equipment that is drawn for crystal stones. After a certain number of draws the player is guaranteed an S-rank
/// piece, and after another number can choose a piece.
/// </summary>
sealed class EquipmentSummons
{
    const string TooDear = "ERR_NOT_ENOUGH_GEM",
        WrongCount = "ERR_INVALID_COUNT",
        OtherSlot = "ERR_INVALID_CATEGORY",
        NotOfThisWeek = "ERR_ITEM_NOT_IN_ACTIVE_POOL",
        TooEarly = "ERR_PICKUP_EVENT_NOT_READY",
        Reason = "equipment_summon";

    /// <summary>The number of draws since the last guaranteed piece.</summary>
    public int towardsSure;
    /// <summary>
    /// Both rise by one with each paid draw. Choosing a piece lowers towardsChoice by choiceAfter,
    /// while paidDraws only grows.
    /// </summary>
    public int towardsChoice,
        paidDraws;

    public static SummonOdds OddsOf(Account account) => account.Content.Get<SummonOdds>(SummonOdds.ResourceName);

    [Function("gachaRoll", Again = nameof(TellNow), Fresh = "equipment")]
    static GachaRollResponse Draw(Account account, GachaRollRequest asked)
    {
        // The free box has its own limits, so count, category and price are ignored here and the
        // counters of paid draws stay as they are.
        if (asked.isFree)
            return TellNow(account, FreeBox.Open(account, asked.viaAd));
        SummonOdds odds = OddsOf(account);
        // Must come before the payment: with a count of -2 the change below would add two prices
        // to the purse instead of taking them.
        if (asked.count < 1 || asked.count > odds.mostDraws)
            return Refuse(WrongCount);
        // There are no draws that favour a single piece.
        if (asked.pickupItemId != 0)
            return Refuse(NotOfThisWeek);
        // A null slot means any slot further down. Only the three names below may ask for that;
        // another category without a slot is refused rather than drawn from all slots.
        EquipmentType? slot = Requests.Named<EquipmentType>(asked.category);
        if (slot is null && asked.category is not ("All" or "general" or ""))
            return Refuse(OtherSlot);
        // The last check, so that every refusal returns before a counter moves or a piece is
        // given.
        if (!Purse.TryChange(account, Purse.CrystalStone, -odds.price * asked.count, Reason))
            return Refuse(TooDear);
        EquipmentSummons own = account.Get<EquipmentSummons>();
        var drawn = new GachaRollResponse { ok = true };
        for (int i = 0; i < asked.count; i++)
            drawn.results.Add(Line(account, own.DrawNext(account, odds, slot)));
        return TellNow(account, drawn);

        GachaRollResponse Refuse(string error) => TellNow(account, new GachaRollResponse { error = error });
    }

    [Function("gachaClaimEquipmentPickupEvent", Again = nameof(TellNow), Fresh = "equipment")]
    static GachaClaimEquipmentPickupEventResponse Choose(Account account, GachaClaimEquipmentPickupEventRequest asked)
    {
        SummonOdds odds = OddsOf(account);
        EquipmentSummons own = account.Get<EquipmentSummons>();
        // The pieces on offer depend on the server's time at the moment of the claim, not on when
        // the draws were made.
        if (!odds.choice.At(account.NowMs).Contains(asked.itemId))
            return TellNow(account, new GachaClaimEquipmentPickupEventResponse { error = NotOfThisWeek });
        if (own.towardsChoice < odds.choiceAfter)
            return TellNow(account, new GachaClaimEquipmentPickupEventResponse { error = TooEarly });
        EquipmentEntryFb piece = Equipment.Give(account, asked.itemId);
        // Subtracted rather than set to 0, so that surplus draws count towards the next choice. If
        // choiceAfter were 50, a player with 53 draws would keep 3.
        own.towardsChoice -= odds.choiceAfter;
        return TellNow(
            account,
            new GachaClaimEquipmentPickupEventResponse
            {
                ok = true,
                grantedItemId = piece.itemId,
                grantedInstanceId = piece.instanceId,
            }
        );
    }

    /// <summary>
    /// Describes one piece for the answer, here and for FreeBox. The S rank is looked up by the
    /// slot and line of the piece, not by its rarity.
    /// </summary>
    public static GachaResultEntryFb Line(Account account, EquipmentKind piece) =>
        new()
        {
            itemId = piece.ItemId,
            rarity = (int)piece.Rarity,
            isSRank = DrawnEquipment.IsSRank(account, piece),
            rewardType = "Equipment",
            amount = 1,
        };

    EquipmentKind DrawNext(Account account, SummonOdds odds, EquipmentType? slot)
    {
        paidDraws++;
        towardsChoice++;
        towardsSure++;
        // If sureAfter were 10, the first nine draws would be random and the tenth, which raises
        // the counter to 10, guaranteed. An S-rank piece drawn by luck doesn't reset the counter.
        // The guaranteed piece still keeps to the requested slot.
        if (towardsSure < odds.sureAfter)
            return DrawnEquipment.Draw(account, odds.equipment, slot);
        towardsSure = 0;
        return DrawnEquipment.Give(account, ItemRarity.Unique, isSRank: true, slot);
    }

    /// <summary>
    /// Fills in the current balances, pieces and counters. A repeated answer still shows what was drawn, but with old
    /// balances the game would get back what was spent since.
    /// </summary>
    static GachaRollResponse TellNow(Account account, GachaRollResponse first)
    {
        EquipmentSummons own = account.Get<EquipmentSummons>();
        SummonOdds odds = OddsOf(account);
        first.remainingGem = Purse.Of(account)[Purse.CrystalStone];
        first.equipment = Equipment.Of(account).items;
        first.equipmentPityCount = own.towardsSure;
        first.equipmentPityTarget = odds.sureAfter;
        first.equipmentPickupEventCount = own.towardsChoice;
        first.equipmentPickupEventTarget = odds.choiceAfter;
        first.equipmentPaidRollLifetimeCount = own.paidDraws;
        first.equipmentDrawPassProgress =
        [
            .. Pass.All(account)
                .Where(static pass => pass.Rules.mode == PassMode.EquipmentDrawCount)
                .Select(static pass => new EquipmentDrawPassProgressFb { passId = pass.Id, drawCount = pass.Count }),
        ];
        return first;
    }

    /// <inheritdoc cref="TellNow(Account, GachaRollResponse)"/>
    static GachaClaimEquipmentPickupEventResponse TellNow(Account account, GachaClaimEquipmentPickupEventResponse first)
    {
        first.equipment = Equipment.Of(account).items;
        first.equipmentPickupEventCount = account.Get<EquipmentSummons>().towardsChoice;
        first.equipmentPickupEventTarget = OddsOf(account).choiceAfter;
        return first;
    }
}
