using Engine;
using OutGame.Backend;

/// <summary>What the things of the account do when they are used from the bag.</summary>
public static class ItemUses
{
    /// <summary>The number of a box is this much lower than that of its fragments.</summary>
    const int BoxBelow = ItemIDType.EquipmentFragmentNormal - ItemIDType.UnknownEquipmentNormal;
    const string Reason = "collection_use";

    static GachaManager Boxes => GachaManager.Instance;
    static int ForOneBox => UserCurrencyManager.Rules.fragmentsForBox;
    static HeroPrices Heroes => UserCurrencyManager.Rules.heroes;

    /// <summary>How the thing is used from the bag; null for one that isn't.</summary>
    public static Way? Of(Item item)
    {
        var thing = (ItemIDType)item.itemID;
        return thing switch
        {
            _ when !item.isUsable => null,
            ItemIDType.PreservedFood => new(Eat) { IsAtOnce = true },
            ItemIDType.Chocolate or ItemIDType.TimedChocolate => new(EatChocolate)
            {
                IsUnheard = static () => TimedChocolateService.HasPendingRequest,
            },
            >= ItemIDType.EquipmentTicketNormal and <= ItemIDType.EquipmentTicketEpic => new(OpenTickets)
            {
                MostAtOnce = SummonCalls.Odds.mostOpened,
                IsUnheard = static () => UntoldChanges.Opened.Count > 0,
            },
            >= ItemIDType.UnknownEquipmentNormal and <= ItemIDType.UnknownEquipmentLegend => new(OpenBoxes)
            {
                MostAtOnce = SummonCalls.Odds.mostOpened,
                IsUnheard = static () => UntoldChanges.Opened.Count > 0,
            },
            _ when EquipmentFragments.IsFragment(thing) => new(JoinFragments) { Step = ForOneBox },
            _ when LookOf(thing) is not null => new(Redeem) { MostAtOnce = 1 },
            _ => null,
        };
    }

    static Task<bool> Eat(ItemIDType food, int count) =>
        Task.FromResult(SatietyRefills.TryEatPreservedFood(count, Reason));

    static Task<bool> EatChocolate(ItemIDType chocolate, int count) =>
        TimedChocolateService.UseAsync(count, null, discard: false);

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

    static LookTicket? LookOf(ItemIDType thing) => Heroes.tickets.Find(known => known.ticket == thing);

    static async Task<bool> Redeem(ItemIDType thing, int count)
    {
        if (LookOf(thing) is not { } ticket || !await HasEnough(thing, count))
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

    /// <param name="Use">
    /// Uses so many. False when nothing came of it. Then nothing was taken, unless <see cref="IsUnheard"/>.
    /// </param>
    public sealed record Way(Func<ItemIDType, int, Task<bool>> Use)
    {
        /// <summary>Only whole steps of this size can be used.</summary>
        public int Step { get; init; } = 1;
        public int MostAtOnce { get; init; } = int.MaxValue;

        /// <summary>
        /// Whether the answer to the last use was lost. The same use again has the same key, and takes nothing more.
        /// </summary>
        public Func<bool> IsUnheard { get; init; } = static () => false;

        /// <summary>Otherwise the player waits for the server.</summary>
        public bool IsAtOnce { get; init; }

        /// <summary>How many of them can be used now.</summary>
        public int MostOf(ItemIDType thing) =>
            ItemUsePopupController.ResolveLiveMaxQuantity(
                Math.Min(MostAtOnce, ItemManager.Instance.GetItemCount(thing)),
                Step
            );
    }
}
