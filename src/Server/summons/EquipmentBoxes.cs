/*
 * Exchanges boxes and tickets from the inventory for random equipment. Both functions work alike:
 * Find looks up the requested name in the tables of SummonOdds, Take checks the count and removes
 * the items, and only then does Draw hand out pieces, which DrawnEquipment also adds to the
 * account. TellNow comes last on every path, refusals included, and reads the state after the
 * exchange. A refusal is reported as a code in the error field, and ok is true just when that
 * field is empty.
 */
namespace Server;

/// <summary>Turns boxes and tickets from the inventory into equipment.</summary>
static class EquipmentBoxes
{
    const string TooFew = "ERR_NOT_ENOUGH_ITEM",
        WrongItem = "ERR_INVALID_ITEM",
        WrongCount = "ERR_INVALID_COUNT",
        Reason = "opened";

    [Function("gachaOpenUnknownEquipment", Again = nameof(TellNow), Fresh = "equipment")]
    static GachaOpenUnknownEquipmentResponse OpenBoxes(Account account, GachaOpenUnknownEquipmentRequest asked)
    {
        var opened = new GachaOpenUnknownEquipmentResponse();
        if (Find(asked.unknownItemType, EquipmentSummons.OddsOf(account).boxes) is not var (box, rarity))
            opened.error = WrongItem;
        else
        {
            // Set before the items are taken, since TellNow looks up the remaining count by this
            // name, after a refusal and for a repeated answer too.
            opened.unknownItemField = Rewards.NameOf(box);
            opened.error = Take(account, box, asked.count);
            // A box fixes the rarity and leaves the slot to chance. A Unique piece from a box is
            // never of S rank; for other rarities the rank isn't looked at.
            if (opened.error.Length == 0)
                opened.results = Draw(asked.count, () =>
                    DrawnEquipment.Give(account, rarity, isSRank: rarity == ItemRarity.Unique ? false : null)
                );
        }
        opened.ok = opened.error.Length == 0;
        return TellNow(account, opened);
    }

    [Function("gachaOpenEquipmentTicket", Again = nameof(TellNow), Fresh = "equipment")]
    static GachaOpenEquipmentTicketResponse UseTickets(Account account, GachaOpenEquipmentTicketRequest asked)
    {
        var used = new GachaOpenEquipmentTicketResponse();
        if (Find(asked.ticketItemType, EquipmentSummons.OddsOf(account).tickets) is not var (ticket, chances))
            used.error = WrongItem;
        else
        {
            used.ticketItemField = Rewards.NameOf(ticket);
            used.error = Take(account, ticket, asked.count);
            // Unlike a box, a ticket holds chances, so the rarity is drawn anew for each piece.
            if (used.error.Length == 0)
                used.results = Draw(asked.count, () => DrawnEquipment.Draw(account, chances));
        }
        used.ok = used.error.Length == 0;
        return TellNow(account, used);
    }

    /// <summary>The box or ticket with this name, and what it contains; null if there is none.</summary>
    static (ItemIDType Item, T Holds)? Find<T>(string name, Dictionary<ItemIDType, T> all) =>
        Enum.TryParse(name, out ItemIDType item) && all.TryGetValue(item, out T? holds) ? (item, holds) : null;

    /// <summary>Takes boxes or tickets from the inventory.</summary>
    /// <returns>The reason why they can't be taken; empty if they were.</returns>
    static string Take(Account account, ItemIDType item, int count)
    {
        // The range is checked first, so that zero or a negative count never reaches TryTake. A
        // count of exactly mostOpened is allowed.
        if (count < 1 || count > EquipmentSummons.OddsOf(account).mostOpened)
            return WrongCount;
        return Rewards.TryTake(account, item, count, Reason) ? "" : TooFew;
    }

    /// <summary>
    /// The list is filled at once, not lazily: draw has run count times, and the pieces are in the
    /// account, before TellNow reads the equipment.
    /// </summary>
    static List<GachaOpenInventoryResultEntryFb> Draw(int count, Func<EquipmentKind> draw) =>
        [
            .. Enumerable
                .Range(0, count)
                .Select(_ => draw())
                .Select(static piece => new GachaOpenInventoryResultEntryFb
                {
                    itemId = piece.ItemId,
                    rarity = (int)piece.Rarity,
                    rarityName = $"{piece.Rarity}",
                    rewardType = "Equipment",
                    amount = 1,
                }),
        ];

    /// <summary>Fills in the current state, also for a repeated answer.</summary>
    static GachaOpenUnknownEquipmentResponse TellNow(Account account, GachaOpenUnknownEquipmentResponse first)
    {
        first.remainingUnknownCount = Inventory.Of(account).items.GetValueOrDefault(first.unknownItemField);
        first.equipment = Equipment.Of(account).items;
        return first;
    }

    /// <inheritdoc cref="TellNow(Account, GachaOpenUnknownEquipmentResponse)"/>
    static GachaOpenEquipmentTicketResponse TellNow(Account account, GachaOpenEquipmentTicketResponse first)
    {
        first.remainingTicketCount = Inventory.Of(account).items.GetValueOrDefault(first.ticketItemField);
        first.equipment = Equipment.Of(account).items;
        return first;
    }
}
