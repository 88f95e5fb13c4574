using System.Runtime.CompilerServices;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The changes of balances that this device has made by itself and that the server hasn't confirmed yet. They wait in
/// the queue, so a balance from the server doesn't include them: they are added to it, or what the player has earned
/// offline would seem to be gone. Once a change was sent, nobody knows whether a balance includes it, and balances of
/// that kind are ignored until the answer comes.
/// </summary>
public sealed class UntoldChanges
{
    /// <summary>The name of <see cref="ServerAuthorityData.satiety"/> among those that the server uses.</summary>
    public const string Satiety = "satiety";

    /// <inheritdoc cref="Satiety"/>
    internal const string Shells = "eventCoin",
        Seeds = "StarSeed";

    readonly ConditionalWeakTable<QueueItem, Change> _changes = [];
    readonly HashSet<string> _opened = [];

    /// <summary>
    /// The boxes and tickets that are being opened, or were opened without an answer. They stay in the bag until it
    /// comes: whoever opens them again is told what they held.
    /// </summary>
    internal static HashSet<string> Opened => Game.Own<UntoldChanges>()._opened;

    /// <summary>Adds the changes that the server doesn't know yet to a count that it has told.</summary>
    /// <param name="what">A currency, a key, <see cref="Satiety"/>, a field of the collection or an item.</param>
    public static int AddTo(long told, string what) => (int)AddTo(new() { [what] = told })[what];

    /// <inheritdoc cref="AddTo(long, string)"/>
    // After a week offline, this goes through thousands of items. If the runtime replaced it by a faster version in the
    // middle of that, the game would stutter.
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
        // Shells are part of the reports of runs, and some of those aren't in the queue yet.
        if (known.TryGetValue(Shells, out long shells))
            known[Shells] = shells + RunSessionReportBuffer.GetUnsettledEventShellDropTotal();
        foreach (string what in told.Keys)
            known[what] = Math.Clamp(known[what], 0, int.MaxValue);
        return known;
    }

    /// <summary>
    /// The names of all counts that were changed by something that was sent but not answered: a change, a claim or an
    /// exchange. Nobody knows whether a count from the server includes it, so such a count must be ignored. The answer
    /// will bring the true one.
    /// </summary>
    public static HashSet<string> Unanswered
    {
        get
        {
            UntoldChanges all = Game.Own<UntoldChanges>();
            HashSet<string> found = [.. all._opened];
            foreach (QueueItem item in DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid))
                if (all._changes.GetValue(item, Read) is { IsSent: true, IsTold: false } change)
                {
                    found.Add(change.What);
                    found.UnionWith(Messages.Of(item).ShownOf(item).Select(NameOf));
                }
            return found;
        }
    }

    /// <summary>How many such items of the queue the server hasn't answered yet.</summary>
    public static int Count(Predicate<QueueItem> isMeant)
    {
        UntoldChanges all = Game.Own<UntoldChanges>();
        return DurableOutboundQueue
            .SnapshotForUid(AuthRuntimeContext.Uid)
            .Count(item => isMeant(item) && !all._changes.GetValue(item, Read).IsTold);
    }

    /// <summary>The name under which changes of an item are found here.</summary>
    public static string NameOf(ItemIDType item) =>
        AccountItems.Of(item) is { Place: ItemPlace.Collection or ItemPlace.Keys } known ? known.Name : item.ToString();

    /// <summary>Called before an item is sent. From then on, the server may have counted it.</summary>
    public static void MarkSent(QueueItem item) =>
        Game.Own<UntoldChanges>()._changes.GetValue(item, Read).IsSent = true;

    /// <summary>
    /// Called when an item was answered, before the answer is written. The item is still in the queue then, and must
    /// not be added to the new count.
    /// </summary>
    public static void MarkTold(QueueItem item) =>
        Game.Own<UntoldChanges>()._changes.GetValue(item, Read).IsTold = true;

    /// <summary>
    /// Notes how many star seeds an item will bring or cost, since its payload doesn't say so. After a restart nobody
    /// knows it any more, but then the item counts as sent.
    /// </summary>
    public static void ExpectSeeds(QueueItem item, int amount) =>
        Game.Own<UntoldChanges>()._changes.GetValue(item, Read).Amount = amount;

    static Change Read(QueueItem item)
    {
        (string what, int amount) = Messages.Of(item).ChangeOf(item) ?? ("", 0);
        return new(what, amount)
        {
            // An item from an earlier start of the game may have been sent at that time.
            IsSent =
                item.createdAtUnixMs
                < DurableOutboundQueue.NowUnixMs() - (long)Game.Current.Clock.SinceStart.TotalMilliseconds,
        };
    }

    sealed class Change(string what, int amount)
    {
        public string What => what;
        public int Amount { get; set; } = amount;
        public bool IsSent { get; set; }
        public bool IsTold { get; set; }
    }
}
