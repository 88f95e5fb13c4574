using Engine;
using OutGame.Backend;

/// <summary>The shop, and what the server tells of it.</summary>
public partial class ShopManager : Singleton<ShopManager>
{
    public ShopManager() => (Members, Packages) = (new(this), new(this));

    public Memberships Members { get; }
    public PackagesLeft Packages { get; }

    /// <summary>The memberships were told anew.</summary>
    public event Action? OnShopDataRefreshed;

    /// <summary>Null where none can be shown, and for whoever needs none: he gets the reward at once.</summary>
    public static IRewardedAds? Ads => InstanceOrNone is { IsAdRemovalActive: true } ? null : Game.Find<IRewardedAds>();

    /// <summary>Ends when the server has told what the shop begins with, or can't be reached.</summary>
    public Task? InitialShopSyncTask { get; private set; }

    public Task Initialize() => InitialShopSyncTask = Task.WhenAll(SyncMembershipFromCloudAsync(force: false), RefreshDailyStarGemStatusAsync(), RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: false));

    public static void ClearAccountScopedCache()
    {
        InstanceOrNone?.Members.Forget();
        InstanceOrNone?.Packages.Forget();
    }

    /// <summary>False when the server refuses or can't be reached.</summary>
    public Task<bool> PurchaseShopItemAsync(string itemTypeStr, int quantity) => UserCurrencyManager.Instance?.PurchaseShopItemSecureAsync(itemTypeStr, quantity) ?? Task.FromResult(false);

    /// <summary>The membership has brought its gems of today, or the server says why not.</summary>
    /// <param name="newStarGemBalance">0 when it isn't told.</param>
    /// <param name="newAccelerationTicketBalance">-1 when it isn't told.</param>
    public void ApplyDailyStarGemServerResult(long newStarGemBalance, int newAccelerationTicketBalance)
    {
        RewardSettlement.ApplyConfirmed(DailySupply.From(newStarGemBalance > 0 ? newStarGemBalance : -1, newAccelerationTicketBalance), freshGrant: true);
        RefreshDailyStarGemStatusAsync().Watch("asking for the gems of the day");
    }

    /// <summary>Whether the gems of today can be taken.</summary>
    public Task RefreshDailyStarGemStatusAsync() => Task.CompletedTask;

    internal void TellRefreshed() => OnShopDataRefreshed?.Invoke();
}
