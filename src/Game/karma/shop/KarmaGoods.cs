/*
 * Hands out consumable goods, bought or given. A purchase passes the handing out to the trade as a
 * callback, while server gifts for the run can call TryGive directly. Tickets and star seeds go to
 * the account; the other goods are only added to counters in the active run's inventory. Curse
 * removals wait there until TryLiftCurses spends them on the bingo board.
 */
using Engine;

/// <summary>What the karma shop sells for a single use: for the next run, or for the account.</summary>
public sealed class KarmaGoods(KarmaManager karma)
{
    const string Ticket = "equipment_ticket_normal";

    public bool TryBuy(KarmaShopConsumableType type, int quantity, int priceOverride)
    {
        if (
            karma.shopCatalog.consumables.FindLast(entry => entry.type == type)
            is not { type: not KarmaShopConsumableType.None } sold
        )
            return false;
        // A negative price or quantity stands for a default: the entry's first cost, or one piece.
        // A quantity of 0 is refused below, before any trade. Offers from the counter bring their
        // own price, so for them the entry only proves that such goods are sold.
        int price = priceOverride >= 0 ? priceOverride : sold.FirstCost,
            count = quantity < 0 ? 1 : quantity;
        return count > 0 && karma.Trade.TryBuy(price, () => TryGive(type, count), karma.FeelPurchases);
    }

    /// <summary>False, and nothing has changed, when such goods can't be had now.</summary>
    public static bool TryGive(KarmaShopConsumableType type, int count)
    {
        string reason = $"KarmaShop_{type}";
        return type switch
        {
            KarmaShopConsumableType.EquipmentGachaNormal => PersistentItemManager.Instance.GrantItemLocalFirst(
                Ticket,
                count,
                reason,
                idempotencyKey: null
            ),
            KarmaShopConsumableType.StarSeed => UserCurrencyManager.Instance.Currencies.TryChangeAtOnce(
                ItemIDType.StarSeed,
                count,
                reason,
                key: null
            ),
            _ => BoughtLevels.AreFelt && TryGiveForRun(type, count),
        };
    }

    /// <summary>Lifts as many curses as were paid for. Those of the larger board stay.</summary>
    public void TryLiftCurses()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        BingoManager board = BingoManager.Instance;
        if (
            !BoughtLevels.AreFelt
            || save.ActiveRun.inventory is not { karmaShopPendingCurseRemovals: >= 1 } bought
            || board.currentBingoSize is BingoSize.Size4x4
        )
            return;
        int[] slots =
        [
            .. board.Curses.GetCursedSlots().Index().Where(static slot => slot.Item).Select(static slot => slot.Index),
        ];
        if (slots.Length == 0)
            return;
        // Lets chance pick the slots when fewer removals are paid for than there are curses.
        Game.Of<IChance>().Shuffle(slots);
        // Take reads the count once, before the loop lowers it, so the loop isn't cut short. With
        // 3 removals and 2 cursed slots, both are cleansed and 1 stays for a later call.
        foreach (int slot in slots.Take(bought.karmaShopPendingCurseRemovals))
        {
            board.Curses.CleanseSlot(slot);
            KarmaManager.RecordLegitimateCurseRemoval(slot);
            bought.karmaShopPendingCurseRemovals--;
        }
        save.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: true);
    }

    static bool TryGiveForRun(KarmaShopConsumableType type, int count)
    {
        RunInventory bought = SaveLoadDataManager.Instance.ActiveRun.inventory;
        switch (type)
        {
            case KarmaShopConsumableType.Gold:
                bought.karmaShopGrantGold += count;
                return true;
            case KarmaShopConsumableType.Key:
                bought.karmaShopGrantKeys += count;
                return true;
            case KarmaShopConsumableType.Pickaxe:
                bought.karmaShopGrantPickaxes += count;
                return true;
            case KarmaShopConsumableType.CurseCount:
                bought.karmaShopPendingCurseRemovals += count;
                return true;
            case KarmaShopConsumableType.ResonanceStone:
                bought.karmaShopPendingResonanceStones += count;
                return true;
            // Types without a counter end here, so TryGive reports that nothing was given.
            default:
                return false;
        }
    }
}
