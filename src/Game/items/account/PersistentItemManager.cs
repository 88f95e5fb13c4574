using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// What the account has of each item: what the server last told, with what was found since then and waits to be told.
/// How many there are stands in the save, where <see cref="ItemManager"/> reads it.
/// </summary>
public sealed class PersistentItemManager : Singleton<PersistentItemManager>
{
    static readonly TimeSpan _fresh = TimeSpan.FromSeconds(60);

    /// <summary>What the server counts has a name there.</summary>
    static readonly IReadOnlyList<ItemIDType> _known =
    [
        .. AccountItems.In(ItemPlace.Bag, ItemPlace.Heroes).Select(static known => known.Item),
    ];

    TimeSpan _freshUntil;

    /// <summary>How often an answer has told too little, and how many of these doubts are settled.</summary>
    int _doubts,
        _settled;

    /// <summary>
    /// How the server last spelled those that have several names there. What it takes away must have the one that it
    /// knows.
    /// </summary>
    readonly Dictionary<ItemIDType, string> _spelled = [];

    /// <summary>
    /// Those that lie in the hero's bag but belong to the account. A run that ends doesn't take them along.
    /// </summary>
    public HashSet<int> InBag { get; } = [];

    ItemCalls Calls => field ??= new(this);

    /// <summary>
    /// Whoever asks the server for items takes it first: an answer must not undo what was confirmed after the question.
    /// </summary>
    public static long CaptureInventoryRequestStartGeneration() => RewardSettlement.CaptureReadTicket().Generation;

    /// <summary>Another account plays from now on.</summary>
    public static void ClearAccountScopedCache()
    {
        Instance._freshUntil = default;
        Instance._spelled.Clear();
    }

    /// <summary>Asks the server, unless it was asked within the last minute.</summary>
    /// <param name="forceRefresh">Asks in any case, and believes it also where it counts less.</param>
    /// <returns>False without an answer.</returns>
    public async Task<bool> SyncInventoryAsync(bool forceRefresh)
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        int doubts = _doubts;
        bool isForced = forceRefresh || doubts != _settled;
        if (!isForced && Clock.SinceStart < _freshUntil)
            return true;
        ServerAnswer<InventoryResponse> answer = await BackendClient.Ask(
            BackendClients.Inventory.GetInventoryAsync(isForced, CancellationToken.None)
        );
        if (answer.Said is not { entries: { } entries })
            return false;
        if (isForced)
            _settled = doubts;
        _freshUntil = Clock.SinceStart + _fresh;
        Dictionary<ItemIDType, int> told = Read(entries);
        // The server leaves out what there is none of.
        if (isForced)
            foreach (ItemIDType item in _known.Concat(InBag.Select(static id => (ItemIDType)id)))
                told.TryAdd(item, 0);
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        foreach ((ItemIDType item, int count) in told)
            if (!unanswered.Contains(item.ToString()))
                TryTake(item, count, asked, isLeast: !isForced);
        ItemManager.Instance.Fragments.ConvertAll().Watch("making boxes of fragments");
        return true;
    }

    /// <summary>The answer to a change of the account's items.</summary>
    public void ApplyInventoryResponse(InventoryResponse? response, RewardSettlement.ReadTicket asked)
    {
        if (response?.entries is not { } entries)
            return;
        // A repeated answer tells of the time of the first, and two may arrive in another order than they were given.
        bool isDoubtful = response.idempotent;
        if (!isDoubtful)
            foreach ((ItemIDType item, int count) in Read(entries))
                isDoubtful |= !TryTake(item, count, asked, isLeast: false);
        if (isDoubtful)
            CountAnew().Watch("counting the items anew");
    }

    /// <inheritdoc cref="ApplyInventoryResponse(InventoryResponse?, RewardSettlement.ReadTicket)"/>
    /// <param name="accountGeneration">Of the account that asked, as its id.</param>
    public void ApplyInventoryResponse(
        InventoryResponse? response,
        long requestStartGeneration,
        int accountGeneration,
        string? accountUid
    ) => ApplyInventoryResponse(response, new(requestStartGeneration, accountGeneration, accountUid ?? ""));

    /// <summary>The item is there at once, and the server learns of it as soon as it can be reached.</summary>
    /// <param name="itemId">As the server calls it.</param>
    public bool GrantItemLocalFirst(string? itemId, int amount, string? reason, string? idempotencyKey)
    {
        if (AccountItems.ItemOf(itemId) is not { } item || itemId is null || amount < 1 || !ItemManager.LiesInBag(item))
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        KeepInBag(save, item);
        ItemManager.Instance.AddItem(item, amount);
        save.SaveAccountSoon();
        if (AuthRuntimeContext.Uid.Length > 0)
            DurableOutboundQueue.Leave(
                QueueItemType.InventoryGrantItems,
                ItemCalls.KeyOf(idempotencyKey),
                new DurableOutboundQueue.InventoryGrantPayload
                {
                    itemId = AccountItems.NameInBag(item) ?? itemId.Trim(),
                    amount = amount,
                    reason = string.IsNullOrWhiteSpace(reason) ? "local_first_grant" : reason.Trim(),
                }
            );
        return true;
    }

    /// <summary>Under this name <see cref="RewardSettlement"/> knows when it was last confirmed.</summary>
    public static string BarrierOf(ItemIDType item) =>
        AccountItems.Of(item) switch
        {
            { Item: ItemIDType.SkinTicket } => RewardSettlement.SkinTicketBarrierKey,
            { Place: ItemPlace.Heroes } known => CommonRewardDescriptor.TryParse(known.Name, out _)
                ? RewardSettlement.CommonCharacterBarrierKey((int)item)
                : RewardSettlement.FragmentBarrierKey(item),
            _ => "item:" + item,
        };

    /// <summary>
    /// With what the server doesn't know yet. Whoever calls it tells the others, once all is written.
    /// </summary>
    public void KeepExact(SaveLoadDataManager save, ItemIDType item, int count)
    {
        KeepInBag(save, item);
        ItemManager.KeepItemCount(save, item, UntoldChanges.AddTo(count, item.ToString()));
    }

    /// <inheritdoc cref="ItemCalls.Change"/>
    public Task<bool> RequestAddItemsWithResultAsync(
        string? itemId,
        int amount,
        string? reason,
        string? idempotencyKey
    ) => Calls.Change(itemId, amount, reason, idempotencyKey);

    /// <summary>As the server last spelled it; null when it has never told of it.</summary>
    internal string? SpellingOf(ItemIDType item) => _spelled.GetValueOrDefault(item);

    /// <summary>An answer can't be believed, or the server has found that ours is wrong.</summary>
    internal Task CountAnew()
    {
        _doubts++;
        return SyncInventoryAsync(forceRefresh: true);
    }

    /// <summary>False when something newer is known.</summary>
    /// <param name="isLeast">There may be more of it than the server knows.</param>
    bool TryTake(ItemIDType item, int told, RewardSettlement.ReadTicket asked, bool isLeast)
    {
        string barrier = BarrierOf(item);
        if (RewardSettlement.IsProtectedFromRead(barrier, asked))
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ItemManager bag = ItemManager.Instance;
        RewardSettlement.MarkExact(barrier);
        KeepInBag(save, item);
        int count = UntoldChanges.AddTo(told, item.ToString());
        if (item == ItemIDType.BorderBlockadeSeason1Coin)
            BorderBlockadeService.Instance.ApplyConfirmedRewardBalance($"{item:D}", count);
        int had = bag.GetItemCount(item);
        bool isOther = isLeast ? count > had : count != had;
        if (isOther)
        {
            bag.SetItemCount(save, item, count);
            save.SaveAccountSoon();
        }
        return true;
    }

    void KeepInBag(SaveLoadDataManager save, ItemIDType item)
    {
        if (AccountItems.CountOf(save.Server, item) is null)
            InBag.Add((int)item);
    }

    /// <summary>Of two spellings of one item the larger count is true.</summary>
    Dictionary<ItemIDType, int> Read(List<InventoryEntry> entries)
    {
        Dictionary<ItemIDType, int> counts = [];
        foreach (InventoryEntry entry in entries)
        {
            if (AccountItems.ItemOf(entry.itemId) is not { } item)
                continue;
            if (entry.count >= counts.GetValueOrDefault(item))
                _spelled[item] = entry.itemId;
            counts[item] = Math.Max(counts.GetValueOrDefault(item), entry.count);
        }
        return counts;
    }
}
