using Engine;

namespace OutGame.Backend;

/// <summary>
/// Writes what the server has given into the save, with the counts that it tells, and no answer to an older question
/// undoes that. Counts that it doesn't tell are asked for.
/// </summary>
public static partial class RewardSettlement
{
    /// <summary>Where a reward is kept, and so what to ask for when its count is in doubt.</summary>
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
    }

    /// <summary>Whether something can be paid.</summary>
    public enum SpendGate
    {
        Proceed = 0,

        /// <summary>There is too little, and nothing is on its way.</summary>
        Shortage = 1,

        /// <summary>There is too little, but more may come.</summary>
        RetryLater = 2,

        /// <summary>The player has left the screen that asked.</summary>
        Abandoned = 3,
    }

    /// <summary>All places where something may lie that an unknown reward has brought.</summary>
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

    // Each kind of answer has its own records for the same thing.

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

    public static List<Entry> From(List<RoutedRewardEntryDto> rewards) =>
        [.. rewards.Select(static reward => new Entry(reward.itemId, reward.count, reward.channel, reward.finalCount))];

    /// <summary>Writes the counts that the server has told, and asks for the others.</summary>
    /// <param name="freshGrant">
    /// False when the counts may be old, as in a repeated answer. Then all of them are asked for.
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

    /// <summary>Reads these places anew, beside the game: something may have changed there.</summary>
    public static void RecoverAuthority(Domain domains) => Reread(domains).Watch("asking for rewards");

    /// <summary>Like <see cref="RecoverAuthority"/>, but ends when the answers are there.</summary>
    public static Task Reread(Domain domains)
    {
        RewardRefresh.ForgetAnswers(domains);
        return RequestRefresh(domains);
    }

    /// <summary>The place that counts the item. 0 stands for no item.</summary>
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

    public static Domain DomainsOf(IReadOnlyList<Entry> rewards) =>
        rewards
            .Where(static reward => !string.IsNullOrWhiteSpace(reward.ItemId))
            .Aggregate(Domain.None, static (all, reward) => all | reward.Domain);

    /// <summary>Null for an item that isn't a currency.</summary>
    public static string? ResolveWalletCurrency(string itemId) => AccountItems.Find(itemId, ItemPlace.Wallet)?.Name;

    // Questions, and values that were confirmed since.

    /// <summary>The value under this key is what the server has just said.</summary>
    public static void MarkExact(string barrierKey) => Barriers.Mark(barrierKey);

    public static ReadTicket CaptureReadTicket() => Barriers.Capture();

    public static bool IsCurrentAccount(ReadTicket ticket) =>
        ticket == CaptureReadTicket() with { Generation = ticket.Generation };

    /// <summary>
    /// The server has confirmed a value since the question was asked, and the answer tells an older one.
    /// </summary>
    public static bool IsProtectedFromRead(string barrierKey, ReadTicket ticket) =>
        Barriers.IsNewer(barrierKey, ticket);

    /// <summary>
    /// True when a count of these rewards was confirmed after the claim was sent. Nobody knows which of the two counts
    /// is newer.
    /// </summary>
    internal static bool IsOvertaken(List<Entry> rewards, ReadTicket asked) =>
        rewards.Exists(reward => reward.Counted is { } counted && IsProtectedFromRead(counted.Barrier, asked));

    public static void DropReadProtectedBalances(Dictionary<string, long> balances, ReadTicket ticket) =>
        Barriers.DropOlder(balances, ticket);

    // Asking for counts in doubt, and waiting for them.

    /// <summary>Ends when the server was asked. Calls at the same time share one question.</summary>
    public static Task RequestRefresh(Domain domains) => Refresh.Request(domains);

    /// <summary>The server is being asked for one of these, or has not answered.</summary>
    public static bool HasPendingRefresh(Domain domains) => Refresh.IsPending(domains);

    /// <summary>The gems that the player owns, and those of claims that aren't paid yet.</summary>
    public static int GetDisplayStarGem() =>
        UserCurrencyManager.Instance.StarGem + ClaimPendingOverlay.GetPendingStarGem();

    /// <summary>True when there may soon be more of this currency.</summary>
    public static bool HasPendingSettlement(string currency) =>
        ClaimPendingOverlay.GetPendingCurrency(ResolveWalletCurrency(currency) ?? currency) > 0
        || HasPendingRefresh(Domain.Wallet);

    /// <summary>
    /// Asked before something is sold for gems. When there seem to be too few, it waits for those that are on their
    /// way.
    /// </summary>
    /// <param name="readAuthority">Tells how many the server knows of.</param>
    /// <param name="isSameView">False once the screen shows something else.</param>
    public static Task<SpendGate> EnsureSpendableAsync(
        string currency,
        int cost,
        Func<int> readAuthority,
        Func<bool>? isSameView = null
    ) => new SpendWait(currency, readAuthority, isSameView).Ask(cost);

    /// <summary>Remembers when a question was sent, and by whom.</summary>
    public readonly record struct ReadTicket(long Generation, int AccountGeneration, string Uid);

    /// <param name="Applied">The places whose counts were written.</param>
    /// <param name="Missing">The places whose counts are asked for.</param>
    public readonly record struct Result(Domain Applied, Domain Missing);
}
