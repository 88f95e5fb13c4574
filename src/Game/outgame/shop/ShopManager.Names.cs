using System.Diagnostics.CodeAnalysis;
using OutGame.Backend;

/// <summary>
/// The names by which others who build on this game use the shop. Each leads to one of its parts: code of the game asks
/// that part.
/// </summary>
public partial class ShopManager
{
    public const long PermanentMembershipExpiry = MembershipTimes.ForEver;

    /// <summary>Memberships or packages were told anew.</summary>
    public event Action? OnShopDataRefreshed
    {
        add
        {
            Members.Changed += value;
            Packages.Changed += value;
        }
        remove
        {
            Members.Changed -= value;
            Packages.Changed -= value;
        }
    }

    public static void ClearAccountScopedCache() => Instance.ForgetAccount();

    /// <summary>Buys something for star gems. False when the server refuses or can't be reached.</summary>
    public Task<bool> PurchaseShopItemAsync(string itemTypeStr, int quantity) => GemPurchase.Buy(itemTypeStr, quantity);

    // Memberships: until when they last, in seconds since 1970; 0 or null for none.

    public long MembershipAdRemovalExpiresAt => Members.EndOf(Membership.AdRemoval);
    public long MembershipFullnessExpiresAt => Members.EndOf(Membership.Fullness);
    public long MembershipGoldenGoblinExpiresAt => Members.EndOf(Membership.GoldenGoblin);
    public long MembershipMiningExpiresAt => Members.EndOf(Membership.Mining);

    public long? AdRemovalExpiresAt => NullIfZero(MembershipAdRemovalExpiresAt);
    public long? FullnessExpiresAt => NullIfZero(MembershipFullnessExpiresAt);
    public long? GoldenGoblinExpiresAt => NullIfZero(MembershipGoldenGoblinExpiresAt);
    public long? MiningExpiresAt => NullIfZero(MembershipMiningExpiresAt);

    public bool IsAdRemovalActive => Members.Has(Membership.AdRemoval);
    public bool IsFullnessActive => Members.Has(Membership.Fullness);

    /// <summary>Whether the player has the membership that raises rewards.</summary>
    public bool IsGoldenGoblinActive => Members.Has(Membership.GoldenGoblin);
    public bool IsMiningActive => Members.Has(Membership.Mining);

    public static bool IsMembershipActive(long expiresAt) => MembershipTimes.IsActive(expiresAt);

    /// <summary>Takes the ends of memberships. One that isn't given stays as it is.</summary>
    public void ApplyMembershipCache(long? adRemoval, long? fullness, long? goldenGoblin, long? mining) =>
        Members.Take([
            (Membership.AdRemoval, adRemoval),
            (Membership.Fullness, fullness),
            (Membership.GoldenGoblin, goldenGoblin),
            (Membership.Mining, mining),
        ]);

    public void ResetMembershipCache() => ApplyMembershipCache(adRemoval: 0, fullness: 0, goldenGoblin: 0, mining: 0);

    /// <summary>Begins a membership right after the store has sold it.</summary>
    public void OnMembershipPurchased(string productId) => Members.Buy(productId);

    /// <param name="force">False takes an answer of the last minute.</param>
    public Task SyncMembershipFromCloudAsync(bool force) => Members.Read(force);

    public static string FormatRemainingDays(long? expiresAtUnix) => MembershipTimes.InWords(expiresAtUnix);

    // What may still be bought of each package.

    public event Action? OnPackagePurchaseAvailabilityChanged
    {
        add => Packages.Changed += value;
        remove => Packages.Changed -= value;
    }

    /// <inheritdoc cref="PackagesLeft.Questions"/>
    public int PackagePurchaseAvailabilityRequestGeneration => Packages.Questions;

    /// <inheritdoc cref="PackagesLeft.Read"/>
    public Task<bool> RefreshPackagePurchaseAvailabilityAsync(bool forceNewRequest) => Packages.Read(forceNewRequest);

    public bool IsPackagePurchasable(string productId) => Packages.CanBuy(productId);

    public bool TryGetPackagePurchaseAvailability(
        string productId,
        [NotNullWhen(true)] out PackagePurchaseAvailabilityState? state
    ) => (state = Packages.Find(productId)) is not null;

    /// <param name="nowUtc">In seconds since 1970, by the server's clock.</param>
    public bool TryGetPackageServerNowUtc(out long nowUtc) => (nowUtc = Packages.ServerNow ?? 0) > 0;

    public void ClearPackagePurchaseAvailabilityForContextChange() => Packages.Forget();

    // The star gems of the day.

    public event Action? OnDailyStarGemStatusChanged
    {
        add => Gems.Changed += value;
        remove => Gems.Changed -= value;
    }

    public bool DailyStarGemStatusFetched => Gems.IsKnown;
    public bool DailyStarGemCanClaim => Gems.CanClaim;

    /// <summary>Seconds until the next star gems; 0 while a claim is possible, or nobody knows.</summary>
    public double DailyStarGemRemainingSeconds => Gems.SecondsLeft;

    /// <summary>The day in the key of the claim that goes into the queue.</summary>
    public static string GetDailyStarGemClaimDateKey() => DailyGemGift.Day;

    public Task RefreshDailyStarGemStatusAsync() => Gems.Read();

    /// <summary>Shows the gems as taken, right after the queue has taken the claim.</summary>
    public void MarkDailyStarGemClaimedOptimistic() => Gems.MarkTaken();

    /// <inheritdoc cref="DailyGemGift.Claim"/>
    public Task<MembershipClaimDailyStarGemResponse?> ClaimDailyStarGemAsync() => Gems.Claim();

    /// <summary>The server has answered a claim of today's gems that waited in the queue.</summary>
    /// <param name="newStarGemBalance">0 when it isn't told.</param>
    /// <param name="newAccelerationTicketBalance">-1 when it isn't told.</param>
    public void ApplyDailyStarGemServerResult(long newStarGemBalance, int newAccelerationTicketBalance)
    {
        RewardSettlement.ApplyConfirmed(
            DailyGemGift.CountsOf(newStarGemBalance, newAccelerationTicketBalance),
            freshGrant: true
        );
        Gems.ReadAgain();
    }

    // The free box, which rests in between.

    public event Action? OnFreeGachaStatusChanged
    {
        add => Box.Changed += value;
        remove => Box.Changed -= value;
    }

    public bool FreeGachaStatusFetched => Box.IsKnown;
    public int FreeGachaOpensUsedToday => Box.OpenedToday;
    public int FreeGachaOpensRemainingToday => Box.LeftToday;
    public double FreeGachaRemainingSeconds => Box.SecondsLeft;

    public Task RefreshFreeGachaStatusAsync() => Box.Read();

    public void MarkFreeGachaStatusDirty() => Box.Doubt();

    // The boards of prizes.

    public event Action? OnDimensionSummonConfigChanged
    {
        add => Boards.Changed += value;
        remove => Boards.Changed -= value;
    }

    public event Action? OnDimensionSummonProgressChanged
    {
        add => Boards.ProgressChanged += value;
        remove => Boards.ProgressChanged -= value;
    }

    public IReadOnlyList<DimensionBannerData> DimensionBanners => Boards.All;
    public bool DimensionSummonFetched => Boards.IsFetched;
    public bool DimensionSummonProgressFetched => Boards.IsProgressFetched;

    public Task RefreshDimensionSummonConfigAsync(bool forceRefresh) => Boards.Read(forceRefresh);

    public Task RefreshDimensionSummonProgressAsync() => Boards.ReadProgress();

    /// <param name="drawnIndices">All places that are empty now.</param>
    public void ApplyDimensionSummonProgress(string bannerId, List<int> drawnIndices) =>
        Boards.TakeProgress(bannerId, drawnIndices);

    public int GetDrawnCount(string? bannerId) => Boards.DrawnFrom(bannerId).Count;

    public DimensionBannerData? GetActiveDimensionBanner() => Boards.First;

    // The exchange.

    public event Action? OnExchangeShopConfigChanged
    {
        add => Exchange.Changed += value;
        remove => Exchange.Changed -= value;
    }

    public IReadOnlyList<ExchangeShopPageData> ExchangeShopPages => Exchange.Pages;

    /// <param name="forceRefresh">False takes an earlier answer of the day.</param>
    public Task<bool> RefreshExchangeShopConfigAsync(bool forceRefresh) => Exchange.Refresh(forceRefresh);

    /// <inheritdoc cref="ExchangeOrders.Make"/>
    public Task<bool> ExecuteExchangeAsync(
        ExchangeShopItemData costData,
        ExchangeShopItemData rewardData,
        int quantity
    ) => Orders.Make(costData, rewardData, quantity);

    /// <inheritdoc cref="ExchangeOrders.IsOfWhoPlays"/>
    public static bool IsExpectedExchangeAccountActive(
        int expectedAccountGeneration,
        string expectedAccountUid,
        QueueItem? queueItem
    ) => ExchangeOrders.IsOfWhoPlays(expectedAccountGeneration, expectedAccountUid, queueItem);

    public static void HandleExchangeQueueRejected(string error, ItemIDType costItemType) =>
        ExchangeOrders.TellRefusal(error, costItemType);

    public void ApplyExchangePurchaseStateFromServer(string exchangeId, ShopExecuteExchangeResponseFb resp) =>
        Exchange.Take(resp, exchangeId);

    public Task HandleExchangeQueueSuccessAsync(
        ShopExecuteExchangePayload payload,
        ShopExecuteExchangeResponseFb resp,
        QueueItem queueItem,
        int expectedAccountGeneration,
        string expectedAccountUid
    ) =>
        ExchangeOrders.IsOfWhoPlays(expectedAccountGeneration, expectedAccountUid, queueItem)
            ? Orders.TakeOver(payload, resp, queueItem)
            : Task.CompletedTask;

    /// <param name="resp">Null without an answer.</param>
    public Task HandleExchangeQueueRejectedAsync(
        ShopExecuteExchangePayload payload,
        ShopExecuteExchangeResponseFb? resp,
        int expectedAccountGeneration,
        string expectedAccountUid
    ) =>
        ExchangeOrders.IsOfWhoPlays(expectedAccountGeneration, expectedAccountUid, null)
            ? Orders.TakeBack(payload, resp)
            : Task.CompletedTask;

    static long? NullIfZero(long expiresAt) => expiresAt > 0 ? expiresAt : null;
}
