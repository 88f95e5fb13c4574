using Engine;
using OutGame.Backend;

/// <summary>The shop, and the memberships that were bought there.</summary>
public partial class ShopManager : Singleton<ShopManager>
{
    /// <summary>Unix seconds; 0 for never bought.</summary>
    public long AdRemovalExpiry { get; set; }

    /// <summary>Unix seconds; 0 for never bought.</summary>
    public long GoldenGoblinExpiry { get; set; }

    public bool IsAdRemovalActive => AdRemovalExpiry > Clock.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>Null where none can be shown, and for whoever has bought their removal: he gets the reward at once.</summary>
    public static IRewardedAds? Ads => InstanceOrNone is { IsAdRemovalActive: true } ? null : Game.Find<IRewardedAds>();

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

    /// <summary>The membership that raises rewards.</summary>
    public bool IsGoldenGoblinActive => GoldenGoblinExpiry > Clock.GetUtcNow().ToUnixTimeSeconds();
}
