using Engine;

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

    /// <summary>The membership that raises rewards.</summary>
    public bool IsGoldenGoblinActive => GoldenGoblinExpiry > Clock.GetUtcNow().ToUnixTimeSeconds();
}
