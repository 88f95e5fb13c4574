using Engine;

namespace OutGame.Backend;

/// <summary>
/// Writes the rewards that the server has given into the save. An answer usually tells how many of an item the player
/// owns now; counts that it doesn't tell are read from the server afterwards. <see cref="ReadBarriers"/> make sure that
/// no late answer replaces a newer count.
/// </summary>
public static partial class RewardSettlement
{
    /// <summary>Where a reward is kept. Each of these has a row in <see cref="RewardPlace.All"/>.</summary>
    [Flags]
    public enum Domain
    {
        None = 0,
        Wallet = 1,
        Keys = 2,
        Satiety = 4,
        Persistent = 8,
        Character = 16,
        Inventory = 32,
        Stone = 64,
        Equipment = 128,

        /// <summary>The server hasn't paid it for a run yet.</summary>
        Owed = 256,
    }

    /// <summary>Whether the player can pay for something.</summary>
    public enum SpendGate
    {
        Proceed = 0,

        /// <summary>He has too little.</summary>
        Shortage = 1,

        /// <summary>He has too little now, but rewards that he has claimed aren't counted yet.</summary>
        RetryLater = 2,

        /// <summary>He has left the screen meanwhile.</summary>
        Abandoned = 3,
    }

    /// <summary>Everything that an unknown reward may have changed.</summary>
    public const Domain ReplayRecoveryDomains =
        Domain.Wallet | Domain.Keys | Domain.Persistent | Domain.Character | Domain.Inventory;

    public const string SkinTicketBarrierKey = "skinTicket",
        BlessingsBarrierKey = "blessings",
        EquipmentBarrierKey = "equipment";

    static ReadBarriers Barriers => Game.Own<ReadBarriers>();
    static RewardRefresh Refresh => Game.Own<RewardRefresh>();

    public static string WalletBarrierKey(string currency) => ReadBarriers.Of(currency);

    public static string KeyBarrierKey(string field) => "key:" + field;

    public static string PersistentBarrierKey(string field) => "persistent:" + field;

    public static string FragmentBarrierKey(ItemIDType item) => $"fragment:{(int)item}";

    public static string CommonCharacterBarrierKey(int itemId) => $"commonFragment:{itemId}";

    // Each kind of answer has its own type for the same data.

    public static List<Entry> From(List<MailGrantedRewardDto> rewards) =>
        [.. rewards.Select(static reward => new Entry(reward.itemId, reward.count, reward.channel, reward.finalCount))];

    public static List<Entry> From(List<PassGrantedRewardDto> rewards) =>
        [.. rewards.Select(static reward => new Entry(reward.itemId, reward.count, reward.channel, reward.finalCount))];

    public static List<Entry> From(List<QuestRewardEntryFb>? rewards) =>
        [
            .. (rewards ?? []).Select(static reward => new Entry(
                reward.itemId,
                reward.count,
                reward.channel,
                reward.finalCount
            )),
        ];

    public static List<Entry> From(List<AchievementGrantedRewardFb> rewards) =>
        [
            .. rewards.Select(static reward => new Entry(
                reward.rewardKey,
                reward.amount,
                reward.channel,
                reward.finalCount
            )),
        ];

    public static List<Entry> From(List<RoutedRewardEntryDto>? rewards) =>
        [
            .. (rewards ?? []).Select(static reward => new Entry(
                reward.itemId,
                reward.count,
                reward.channel,
                reward.finalCount
            )),
        ];

    public static List<Entry> From(IEnumerable<KeyValuePair<string, int>> rewards) =>
        [.. rewards.Select(static reward => new Entry(reward.Key, reward.Value))];

    /// <summary>How many there are of each, by the names that the server gives them, in any case.</summary>
    public static Dictionary<string, int> SumOf(IEnumerable<Entry> rewards) =>
        rewards
            .Where(static reward => reward is { ItemId.Length: > 0, Count: > 0 })
            .AggregateBy(
                static reward => reward.ItemId,
                0,
                static (sum, reward) => sum + reward.Count,
                StringComparer.OrdinalIgnoreCase
            )
            .ToDictionary(StringComparer.OrdinalIgnoreCase);

    /// <summary>Writes the counts that the server has told, and starts reading the others.</summary>
    /// <param name="freshGrant">
    /// False if the told counts may be old, as in a repeated answer. Then all of them are read.
    /// </param>
    public static Result ApplyConfirmed(IReadOnlyList<Entry> rewards, bool freshGrant)
    {
        Result result = freshGrant
            ? new ToldCounts().Write(rewards)
            : new(Domain.None, rewards.Count > 0 ? DomainsOf(rewards) : ReplayRecoveryDomains);
        RewardRefresh.ForgetAnswers(result.Applied | result.Missing);
        RequestRefresh(result.Missing).Watch("asking for rewards");
        return result;
    }

    /// <summary>
    /// Takes over the counts in an answer. Those that may be older than what is known are read instead: the answer is a
    /// repeated one, or was overtaken by another.
    /// </summary>
    /// <param name="asked">When the server was asked, as the answer says.</param>
    /// <param name="isRepeated">What the answer says in `idempotent`.</param>
    internal static Result TakeOver(List<Entry> counts, ReadTicket asked, bool isRepeated) =>
        ApplyConfirmed(counts, freshGrant: !isRepeated && !IsOvertaken(counts, asked));

    /// <summary>Reads these counts from the server again. Nobody has to wait for it.</summary>
    public static void RecoverAuthority(Domain domains) => Reread(domains).Watch("asking for rewards");

    /// <summary>
    /// Like <see cref="RecoverAuthority"/>, but after a pause, in which the player may get the answer by another press.
    /// </summary>
    internal static void RecoverLater(Domain domains) => Refresh.RequestLater(domains);

    /// <summary>Like <see cref="RecoverAuthority"/>, but the task ends when they were read.</summary>
    public static Task Reread(Domain domains)
    {
        RewardRefresh.ForgetAnswers(domains);
        return RequestRefresh(domains);
    }

    /// <summary>Where the item is kept. 0 stands for no item.</summary>
    public static Domain DomainOf(ItemIDType item) =>
        AccountItems.Of(item)?.Place switch
        {
            ItemPlace.Wallet => Domain.Wallet,
            ItemPlace.Keys => Domain.Keys,
            ItemPlace.Collection => Domain.Persistent,
            null when item == 0 => Domain.None,
            null when (int)item is >= StoneManager.StoneItemIdCommon and <= StoneManager.StoneItemIdMythic =>
                Domain.Stone,
            _ => Domain.Inventory,
        };

    /// <inheritdoc cref="DomainOf(ItemIDType)"/>
    internal static Domain DomainOf(string name) => DomainOf(AccountItems.ItemOf(name) ?? 0);

    public static Domain DomainsOf(IReadOnlyList<Entry> rewards) =>
        rewards
            .Where(static reward => !string.IsNullOrWhiteSpace(reward.ItemId))
            .Aggregate(Domain.None, static (all, reward) => all | reward.Domain);

    /// <summary>Null for an item that isn't a currency.</summary>
    public static string? ResolveWalletCurrency(string itemId) => AccountItems.Find(itemId, ItemPlace.Wallet)?.Name;

    // Late answers, which ReadBarriers explains.

    /// <summary>Notes that the server has just confirmed this value.</summary>
    public static void MarkExact(string barrierKey) => Barriers.Mark(barrierKey);

    /// <summary>
    /// This moment. Whoever asks the server finds it in the answer, as <see cref="ServerAnswer{T}.Asked"/>.
    /// </summary>
    public static ReadTicket CaptureReadTicket() => Barriers.Capture();

    /// <summary>
    /// Whether the value was confirmed after the question was sent, so that the answer must not replace it.
    /// </summary>
    public static bool IsProtectedFromRead(string barrierKey, ReadTicket ticket) =>
        Barriers.IsNewer(barrierKey, ticket);

    /// <summary>Whether any value at all was confirmed after the question was sent.</summary>
    internal static bool IsAnyNewer(ReadTicket asked) => Barriers.IsAnyNewer(asked);

    /// <summary>
    /// Whether a count of these rewards was confirmed after the claim was sent. Then nobody knows which count is newer:
    /// that one, or the one in the answer to the claim.
    /// </summary>
    internal static bool IsOvertaken(List<Entry> rewards, ReadTicket asked) =>
        rewards.Exists(reward => reward.Counted is { } counted && IsProtectedFromRead(counted.Barrier, asked));

    public static void DropReadProtectedBalances(Dictionary<string, long> balances, ReadTicket ticket) =>
        Barriers.DropOlder(balances, ticket);

    // Reading counts, and waiting for them.

    /// <summary>Reads these counts. Calls at the same time share one reading.</summary>
    public static Task RequestRefresh(Domain domains) => Refresh.Request(domains);

    /// <summary>Whether one of these is being read, or could not be read the last time.</summary>
    public static bool HasPendingRefresh(Domain domains) => Refresh.IsPending(domains);

    /// <summary>The gems that the player owns, including those of claims that aren't paid yet.</summary>
    public static int GetDisplayStarGem() =>
        UserCurrencyManager.Instance.StarGem + ClaimPendingOverlay.GetPendingStarGem();

    /// <summary>Whether the player may soon have more of this currency, or of any other thing.</summary>
    public static bool HasPendingSettlement(string currency) =>
        ClaimPendingOverlay.GetPendingCurrency(AccountItems.Find(currency)?.Name ?? currency) > 0
        || HasPendingRefresh(DomainOf(currency));

    /// <summary>
    /// Called before the player buys something. If he seems to have too little, it waits for the rewards that he has
    /// claimed but that aren't counted yet.
    /// </summary>
    /// <param name="readAuthority">Gives the present balance.</param>
    /// <param name="isSameView">Returns false once the player has left the screen.</param>
    public static Task<SpendGate> EnsureSpendableAsync(
        string currency,
        int cost,
        Func<int> readAuthority,
        Func<bool>? isSameView = null
    ) => new SpendWait(currency, readAuthority, isSameView).Ask(cost);

    /// <summary>Says when the server was asked, and by which account.</summary>
    public readonly record struct ReadTicket(long Generation, int AccountGeneration, string Uid);

    /// <param name="Applied">The places whose counts were written.</param>
    /// <param name="Missing">The places whose counts are being read.</param>
    public readonly record struct Result(Domain Applied, Domain Missing);
}
