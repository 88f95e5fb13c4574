using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Counts the account's items: the server's last number plus the changes that the server doesn't know yet. The counts
/// stand in the save, where <see cref="ItemManager"/> reads them.
/// </summary>
public sealed partial class PersistentItemManager : Singleton<PersistentItemManager>, IForgetsAccount
{
    static readonly TimeSpan _fresh = TimeSpan.FromSeconds(60);

    /// <summary>The items that the server counts.</summary>
    static readonly IReadOnlyList<ItemIDType> _known =
    [
        .. AccountItems.In(ItemPlace.Bag, ItemPlace.Heroes).Select(static known => known.Item),
    ];

    TimeSpan _freshUntil;

    /// <summary>
    /// Counts the answers that couldn't be trusted, and how many of them had come when all items were last counted
    /// anew. While the two differ, the next request counts all items anew.
    /// </summary>
    int _doubts,
        _settled;

    /// <summary>
    /// How the server last spelled each item. Some have several names there, and using one up needs the right name.
    /// </summary>
    readonly Dictionary<ItemIDType, string> _spelled = [];

    /// <summary>Items that lie in the hero's bag but belong to the account. They stay when the run ends.</summary>
    public HashSet<int> InBag { get; } =
    [
        .. AccountItems
            .In(ItemPlace.Bag)
            .Where(static known => known.Count is null)
            .Select(static known => (int)known.Item),
    ];

    /// <summary>Gives these items and takes them.</summary>
    public AccountBag Bag => field ??= new(this);

    /// <summary>Called when another account begins to play.</summary>
    public static void ClearAccountScopedCache()
    {
        Instance._freshUntil = default;
        Instance._spelled.Clear();
    }

    void IForgetsAccount.ForgetAccount() => ClearAccountScopedCache();

    /// <summary>Asks the server, unless it was asked within the last minute.</summary>
    /// <param name="forceRefresh">Asks in any case, and also takes numbers that are smaller than those here.</param>
    /// <returns>False without an answer.</returns>
    public async Task<bool> SyncInventoryAsync(bool forceRefresh)
    {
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
        // The server's list leaves out items of which there are none.
        if (isForced)
            foreach (ItemIDType item in _known.Concat(InBag.Select(static id => (ItemIDType)id)))
                told.TryAdd(item, 0);
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        foreach ((ItemIDType item, int count) in told)
            if (!unanswered.Contains(item.ToString()))
                TryTake(item, count, answer.Asked, isLeast: !isForced);
        ItemManager.Instance.Fragments.ConvertAll().Watch("making boxes of fragments");
        return true;
    }

    /// <summary>Takes over the answer to a change of the account's items.</summary>
    public void ApplyInventoryResponse(InventoryResponse? response, ReadTicket asked)
    {
        if (response?.entries is not { } entries)
            return;
        // A repeated answer doesn't know what was used up meanwhile, and two answers may arrive in the wrong order.
        bool isDoubtful = response.idempotent;
        if (!isDoubtful)
            foreach ((ItemIDType item, int count) in Read(entries))
                isDoubtful |= !TryTake(item, count, asked, isLeast: false);
        if (isDoubtful)
            CountAnew().Watch("counting the items anew");
    }

    /// <summary>The name under which <see cref="RewardSettlement"/> knows when the item was last confirmed.</summary>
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
    /// Stores the server's number, and adds the changes that it doesn't know yet. The caller tells the listeners once
    /// all is written.
    /// </summary>
    public void KeepExact(SaveLoadDataManager save, ItemIDType item, int count)
    {
        KeepInBag(save, item);
        ItemManager.KeepItemCount(save, item, UntoldChanges.AddTo(count, item.ToString()));
    }

    /// <summary>The server's last spelling of the item; null when it has never named it.</summary>
    internal string? SpellingOf(ItemIDType item) => _spelled.GetValueOrDefault(item);

    /// <summary>Counts all items anew, since an answer couldn't be trusted or the counts here are wrong.</summary>
    internal Task CountAnew()
    {
        _doubts++;
        return SyncInventoryAsync(forceRefresh: true);
    }

    /// <summary>False when a newer number is known.</summary>
    /// <param name="isLeast">
    /// Whether the number is only taken if it is larger than the one here. Whoever doesn't force the question may get
    /// the answer to an earlier one, and that would take away what was found since.
    /// </param>
    bool TryTake(ItemIDType item, int told, ReadTicket asked, bool isLeast)
    {
        string barrier = BarrierOf(item);
        if (RewardSettlement.IsProtectedFromRead(barrier, asked))
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ItemManager bag = ItemManager.Instance;
        RewardSettlement.MarkExact(barrier);
        KeepInBag(save, item);
        int count = UntoldChanges.AddTo(told, item.ToString());
        int had = bag.GetItemCount(item);
        bool isOther = isLeast ? count > had : count != had;
        if (isOther)
        {
            bag.SetItemCount(save, item, count);
            save.SaveAccountSoon();
        }
        return true;
    }

    /// <summary>Makes an item that has no field in the save outlast the run.</summary>
    internal void KeepInBag(SaveLoadDataManager save, ItemIDType item)
    {
        if (AccountItems.CountOf(save.Server, item) is null)
            InBag.Add((int)item);
    }

    /// <summary>The counts by item. If the server lists an item in two spellings, the larger count is right.</summary>
    Dictionary<ItemIDType, int> Read(List<InventoryEntry> entries)
    {
        Dictionary<ItemIDType, int> counts = [];
        foreach (InventoryEntry entry in entries)
        {
            if (AccountItems.ItemOf(entry.itemId) is not { } item || entry.count < counts.GetValueOrDefault(item))
                continue;
            _spelled[item] = entry.itemId;
            counts[item] = entry.count;
        }
        return counts;
    }
}
