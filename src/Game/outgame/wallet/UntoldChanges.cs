using System.Runtime.CompilerServices;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>
/// What this device has changed by itself and the server hasn't answered yet. The balances that it tells lack these,
/// and what a player has earned without a line would be gone until its turn had come.
/// </summary>
public sealed class UntoldChanges
{
    /// <summary>The name of <see cref="ServerAuthorityData.satiety"/> among those that the server uses.</summary>
    public const string Satiety = "satiety";

    const string Shells = "eventCoin",
        Seeds = "StarSeed";

    readonly ConditionalWeakTable<QueueItem, Change> _changes = [];

    /// <summary>What the server tells, with what it doesn't know yet.</summary>
    /// <param name="what">A currency, a key, <see cref="Satiety"/>, a field of the collection or an item.</param>
    public static int AddTo(long told, string what) => (int)AddTo(new() { [what] = told })[what];

    /// <inheritdoc cref="AddTo(long, string)"/>
    // After a week without a network this goes through thousands of items. If it were compiled anew halfway, the game
    // would stop for a picture.
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static Dictionary<string, long> AddTo(Dictionary<string, long> told)
    {
        UntoldChanges all = Game.Own<UntoldChanges>();
        Dictionary<string, long> known = new(told);
        foreach (QueueItem item in DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid))
            if (
                all._changes.GetValue(item, Read) is { IsTold: false } change
                && known.TryGetValue(change.What, out long count)
            )
                known[change.What] = count + change.Amount;
        // Shells lie in the reports of runs, of which some aren't in the queue yet.
        if (known.TryGetValue(Shells, out long shells))
            known[Shells] = shells + RunSessionReportBuffer.GetUnsettledEventShellDropTotal();
        foreach (string what in told.Keys)
            known[what] = Math.Clamp(known[what], 0, int.MaxValue);
        return known;
    }

    /// <summary>
    /// What the server may have counted already, though no answer says so: changes, gifts and exchanges. A count that
    /// it tells meanwhile has them, or hasn't, so it is left alone. The answer to each brings the true one.
    /// </summary>
    public static HashSet<string> Unanswered
    {
        get
        {
            UntoldChanges all = Game.Own<UntoldChanges>();
            HashSet<string> found = [];
            foreach (QueueItem item in DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid))
                if (all._changes.GetValue(item, Read) is { IsSent: true, IsTold: false } change)
                {
                    found.Add(change.What);
                    found.UnionWith(
                        ClaimPendingOverlay.ShownOf(item).Concat(ExchangePendingOverlay.ShownOf(item)).Select(NameOf)
                    );
                }
            return found;
        }
    }

    /// <summary>How many items of that kind wait without an answer.</summary>
    public static int Count(Predicate<QueueItem> isMeant)
    {
        UntoldChanges all = Game.Own<UntoldChanges>();
        return DurableOutboundQueue
            .SnapshotForUid(AuthRuntimeContext.Uid)
            .Count(item => isMeant(item) && !all._changes.GetValue(item, Read).IsTold);
    }

    /// <summary>The name of an item among these changes.</summary>
    public static string NameOf(ItemIDType item) =>
        AccountItems.Of(item) is { Place: ItemPlace.Collection or ItemPlace.Keys } known ? known.Name : item.ToString();

    public static void MarkSent(QueueItem item) =>
        Game.Own<UntoldChanges>()._changes.GetValue(item, Read).IsSent = true;

    /// <summary>The item is still in the queue while its answer is taken.</summary>
    public static void MarkTold(QueueItem item) =>
        Game.Own<UntoldChanges>()._changes.GetValue(item, Read).IsTold = true;

    /// <summary>Notes what an item changes that doesn't say it itself.</summary>
    public static void Expect(QueueItem item, string what, int amount)
    {
        Change change = Game.Own<UntoldChanges>()._changes.GetValue(item, Read);
        change.What = what;
        change.Amount = amount;
    }

    static Change Read(QueueItem item)
    {
        Change change = ReadPayload(item);
        // An item from before this start of the game may have been sent then.
        change.IsSent =
            item.createdAtUnixMs
            < DurableOutboundQueue.NowUnixMs() - (long)Game.Current.Clock.SinceStart.TotalMilliseconds;
        return change;
    }

    static Change ReadPayload(QueueItem item)
    {
        try
        {
            return item.type switch
            {
                QueueItemType.WalletMutateCurrency => From<WalletMutateCurrencyPayload>(static said =>
                    new(said.currency, said.delta)
                ),
                QueueItemType.WalletMutatePersistentCurrency => From<WalletMutatePersistentCurrencyPayload>(
                    static said => new(said.field, said.delta)
                ),
                QueueItemType.InventoryGrantItems => From<InventoryGrantPayload>(static said =>
                    new(AccountItems.ItemOf(said.itemId)?.ToString() ?? said.itemId, said.amount)
                ),
                QueueItemType.WalletSpendSatiety => From<WalletSpendSatietyPayload>(static said =>
                    new(Satiety, -said.amount)
                ),
                QueueItemType.WalletAddSatiety => From<WalletAddSatietyPayload>(static said =>
                    new(Satiety, said.amount)
                ),
                QueueItemType.WalletSpendKey => From<WalletKeyMutationPayload>(static said =>
                    new(said.keyType, -said.amount)
                ),
                QueueItemType.WalletAddKey => From<WalletKeyMutationPayload>(static said =>
                    new(said.keyType, said.amount)
                ),
                // How many shells it brings is counted from the report itself.
                QueueItemType.RunSubmitSessionReport => new(Shells, 0),
                // How many seeds these bring is told by Expect, or they were sent before this start of the game.
                QueueItemType.AstraUpgradeStat or QueueItemType.CampaignRecordDeath => new(Seeds, 0),
                QueueItemType.RunConfirmClear => From<RunConfirmClearPayload>(static said =>
                    new(said.claimReward ? Seeds : "", 0)
                ),
                QueueItemType.RunRecordDeath => From<RunRecordDeathPayload>(static said =>
                    new(said.claimReward ? Seeds : "", 0)
                ),
                _ => new("", 0),
            };
        }
        // An item that can't be read will never reach the server either.
        catch (WireJsonException)
        {
            return new("", 0);
        }

        Change From<T>(Func<T, Change> read)
            where T : class => Game.Own<WireJson>().Read<T>(item.payloadJson) is { } said ? read(said) : new("", 0);
    }

    sealed class Change(string what, int amount)
    {
        public string What { get; set; } = what;
        public int Amount { get; set; } = amount;
        public bool IsSent { get; set; }
        public bool IsTold { get; set; }
    }
}
