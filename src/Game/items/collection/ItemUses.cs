using Engine;
using OutGame.Backend;

/// <summary>Uses the things of the account. Where a method here returns false, nothing was taken.</summary>
public static class ItemUses
{
    /// <summary>The number of a box is this much lower than that of its fragments.</summary>
    const int BoxBelow = ItemIDType.EquipmentFragmentNormal - ItemIDType.UnknownEquipmentNormal;
    const string Reason = "collection_use";

    static GachaManager Boxes => GachaManager.Instance;
    static int ForOneBox => UserCurrencyManager.Rules.fragmentsForBox;
    static HeroPrices Heroes => UserCurrencyManager.Rules.heroes;

    /// <summary>Whether the thing can be used from the bag.</summary>
    public static bool CanUse(Item item) =>
        item.isUsable
        && (ItemIDType)item.itemID switch
        {
            ItemIDType.PreservedFood or ItemIDType.Chocolate or ItemIDType.TimedChocolate => true,
            >= ItemIDType.EquipmentTicketNormal and <= ItemIDType.UnknownEquipmentLegend => true,
            var other => EquipmentFragments.IsFragment(other) || Heroes.tickets.Exists(known => known.ticket == other),
        };

    /// <summary>How many can be used at once, and in steps of which size.</summary>
    public static (int Most, int Step) MostOf(ItemIDType item)
    {
        int count = ItemManager.Instance.GetItemCount(item);
        if (EquipmentFragments.IsFragment(item))
            return (ItemUsePopupController.ResolveLiveMaxQuantity(count, ForOneBox), ForOneBox);
        return (Heroes.tickets.Exists(ticket => ticket.ticket == item) ? Math.Min(1, count) : count, 1);
    }

    /// <summary>Food is eaten at once; all else waits for the server.</summary>
    public static bool IsAtOnce(ItemIDType item) => item == ItemIDType.PreservedFood;

    public static Task<bool> Use(ItemIDType item, int count) =>
        item switch
        {
            ItemIDType.PreservedFood => Task.FromResult(SatietyRefills.TryEatPreservedFood(count, Reason)),
            ItemIDType.Chocolate => TimedChocolateService.UseAsync(count, null, discard: false),
            >= ItemIDType.EquipmentTicketNormal and <= ItemIDType.EquipmentTicketEpic => OpenTickets(item, count),
            >= ItemIDType.UnknownEquipmentNormal and <= ItemIDType.UnknownEquipmentLegend => OpenBoxes(item, count),
            _ when EquipmentFragments.IsFragment(item) => JoinFragments(item, count),
            _ when Heroes.tickets.Find(ticket => ticket.ticket == item) is { } ticket => Redeem(ticket),
            _ => Task.FromResult(false),
        };

    static async Task<bool> JoinFragments(ItemIDType fragment, int count)
    {
        if (!await ItemManager.Instance.RequestConvertEquipmentFragmentsAsync(fragment, count))
            return false;
        Show([new(fragment - BoxBelow, count / ForOneBox)]);
        return true;
    }

    static async Task<bool> OpenTickets(ItemIDType ticket, int count)
    {
        if (!await HasEnough(ticket, count))
            return false;
        List<RewardPopup.RewardItemData>? won = await Boxes.OpenEquipmentTicketAsync(ticket, count);
        if (won is not { Count: > 0 })
            return false;
        Show(won);
        return true;
    }

    static async Task<bool> OpenBoxes(ItemIDType box, int count)
    {
        if (!await HasEnough(box, count))
            return false;
        List<EquipmentItem>? won = await Boxes.OpenUnknownEquipmentAsync(box, count);
        if (won is not { Count: > 0 })
            return false;
        Show([.. won.Select(static piece => new RewardPopup.RewardItemData((ItemIDType)piece.itemID, 1))]);
        return true;
    }

    static async Task<bool> Redeem(LookTicket ticket)
    {
        if (!await HasEnough(ticket.ticket, 1))
            return false;
        bool isRedeemed =
            (await BackendClient.Ask(HeroPurchases.Redeem(ticket, CancellationToken.None))).Granted is not null;
        if (!isRedeemed)
            return false;
        await PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
        PopupCanvasManager.Instance.OpenGetHeroPopup(ticket.hero, ticket.look);
        return true;
    }

    /// <summary>Asks the server for its count. While it can't be reached, the count here must do.</summary>
    static async Task<bool> HasEnough(ItemIDType item, int count)
    {
        await PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
        int now = ItemManager.Instance.GetItemCount(item);
        if (now < count)
            Log.Warning($"[CollectionUI] {count} {item} were to be used, and there are {now}");
        return now >= count;
    }

    static void Show(IReadOnlyList<RewardPopup.RewardItemData> won) => PopupCanvasManager.Instance.OpenRewardPopup(won);
}
