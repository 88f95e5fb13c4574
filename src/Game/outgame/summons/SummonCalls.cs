using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static GachaManager;

/// <summary>Asks the server to draw, and brings its answer into wallet and bag.</summary>
sealed class SummonCalls(GachaManager manager)
{
    public static SummonOdds Odds => Game.Of<Content>().Get<SummonOdds>(SummonOdds.ResourceName);

    /// <summary>What so many draws cost, of equipment or of heroes.</summary>
    public static Price PriceOf(int count) => new(ItemIDType.CrystalStone, Odds.price * count);

    /// <summary>
    /// Asks the server to draw. If its answer is lost, the same wish, sent again, has the same key and tells what was
    /// drawn.
    /// </summary>
    /// <param name="seen">Called once for each draw, when the player has seen a picture of what came.</param>
    public async Task<ServerAnswer<T>> Draw<T>(
        Wish wish,
        Func<string, Task<T>> send,
        bool showLoading = true,
        Action<T>? seen = null
    )
        where T : class
    {
        string? unanswered = GachaPendingOpStore.Unanswered(wish.Kind);
        string key = GachaPendingOpStore.GetOrCreateKey(wish.Kind, wish.What, () => wish.KeyStart + PurseCalls.NewKey);
        var payment = new Payment(AuthRuntimeContext.Uid, $"{wish.Kind}:{wish.What}", key) { EndsLater = true };
        ServerAnswer<T> told = await Game.Own<Payments>().Pay(payment, Send, showLoading);
        if (told.Said is not { } answer)
            return told;
        string answered = GachaPendingOpStore.MarkAnswered(key, wish.What);
        if (Refusals.In(answer) is not null)
        {
            GachaPendingOpStore.ClearAnswered(wish.Kind, answered);
            if (unanswered is not null && unanswered != answered)
                GachaPendingOpStore.PutBack(wish.Kind, unanswered);
            // An earlier draw may have taken what is missing now, or another device. Nobody was told what that brought.
            RewardSettlement.RecoverAuthority(
                RewardSettlement.ReplayRecoveryDomains | RewardSettlement.Domain.Equipment
            );
        }
        else
            manager.Run(Co_Forget(wish.Kind, answered, seen is null ? null : () => seen(answer)));
        return told;

        Task<T> Send()
        {
            if (key.Length == 0)
                throw Payments.DiskRefusal;
            // A list of equipment that is being read now won't have what is about to be drawn.
            EquipmentService.InvalidateEquipmentStateReads();
            return send(key);
        }
    }

    /// <summary>Whether the last wish of its kind was the same, and its answer was lost.</summary>
    public static bool IsUnheard(Wish wish) => GachaPendingOpStore.FindUnanswered(wish.Kind) == wish.What;

    /// <param name="count">Below 0 when it wasn't told.</param>
    public static void TakeStones(int count, ReadTicket asked, bool isRepeated)
    {
        if (count >= 0)
            TakeCurrency(ItemIDType.CrystalStone, count, asked, isRepeated);
    }

    /// <summary>Takes the count of the currency or item that the player has paid with.</summary>
    public static void TakeBalance(string what, int left, ReadTicket asked)
    {
        if (AccountItems.Find(what, ItemPlace.Wallet) is not { } currency)
            TakeCount(what, left, asked, isRepeated: false);
        else
            TakeCurrency(currency.Item, left, asked, isRepeated: false);
    }

    /// <summary>Takes the list of all equipment. The camp marks the pieces that are new in it.</summary>
    /// <param name="isRepeated">The answer may be old, so the server is asked once more.</param>
    public static void TakeEquipment(List<EquipmentEntryFb>? all, ReadTicket asked, bool isRepeated)
    {
        if (all is not null)
            Take().Watch("reading the equipment");

        async Task Take()
        {
            if (await EquipmentService.TryTakeOver(new() { items = all }, asked) is { } now)
                EquipmentManager.Instance.ApplyServerList(now, markNewInventoryPin: true);
            else
                // A draw only brings pieces. The hero keeps on what he has put on since.
                EquipmentManager.Instance.MergeServerCreatedEquipment(EquipmentService.MapFirebaseEntries(all));
            if (isRepeated)
                RewardSettlement.RecoverAuthority(RewardSettlement.Domain.Equipment);
        }
    }

    /// <summary>Takes the count of a ticket or a box.</summary>
    public static void TakeCount(string item, int left, ReadTicket asked, bool isRepeated)
    {
        if (item.Length > 0)
            PersistentItemManager.Instance.ApplyInventoryResponse(
                new() { entries = [new() { itemId = item, count = left }], idempotent = isRepeated },
                asked
            );
    }

    /// <summary>
    /// Reads how much the player has now of everything that came. Equipment isn't counted: the answer lists it.
    /// </summary>
    public static void ReadCounts(IEnumerable<RewardPopup.RewardItemData> came) =>
        RewardSettlement.RecoverAuthority(
            came.Where(static reward => PieceOf((int)reward.itemType) is null)
                .Aggregate(RewardSettlement.Domain.None, static (all, reward) =>
                    all | RewardSettlement.DomainOf(reward.itemType)
                )
        );

    public static EquipmentItem? PieceOf(int itemId) =>
        DataManager.Instance.ItemDB.GetItemByID(itemId) as EquipmentItem;

    static void TakeCurrency(ItemIDType currency, int left, ReadTicket asked, bool isRepeated) =>
        UserCurrencyManager
            .Instance.Currencies.TakeBalance(currency, left, asked, isRepeated)
            .Watch("reading the purse");

    static IEnumerator Co_Forget(string kind, string answered, Action? seen)
    {
        yield return Wait.Shown;
        GachaPendingOpStore.ClearAnswered(kind, answered);
        Game.Own<Payments>().ForgetGranted(AuthRuntimeContext.Uid);
        seen?.Invoke();
    }

    /// <param name="Kind">Only the last wish of each kind is remembered, so no two screens share one.</param>
    /// <param name="What">Tells the wish from others of its kind.</param>
    /// <param name="KeyStart">What the wish's keys begin with.</param>
    public sealed record Wish(string Kind, string What, string KeyStart = "");
}
