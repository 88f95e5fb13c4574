using OutGame.Backend;

/// <summary>Members that the game itself doesn't call, but code that builds on it may.</summary>
public partial class ShopManager
{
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

    /// <summary>Shows the gems as taken, right after the queue has taken the claim.</summary>
    public void MarkDailyStarGemClaimedOptimistic() => Gems.MarkTaken();

    /// <summary>Claims the gems when the queue doesn't take the claim. Null when the server can't be reached.</summary>
    public Task<MembershipClaimDailyStarGemResponse?> ClaimDailyStarGemAsync() => Gems.Claim();

    public bool FreeGachaStatusFetched => Box.IsKnown;

    public int FreeGachaOpensUsedToday => Box.OpenedToday;

    public int FreeGachaOpensRemainingToday => Box.LeftToday;

    public double FreeGachaRemainingSeconds => Box.SecondsLeft;

    public long? AdRemovalExpiresAt => NullIfZero(Members.EndOf(Membership.AdRemoval));

    public void ResetMembershipCache() => ApplyMembershipCache(adRemoval: 0, fullness: 0, goldenGoblin: 0, mining: 0);

    /// <summary>Buys something for star gems. False when the server refuses or can't be reached.</summary>
    public Task<bool> PurchaseShopItemAsync(string itemTypeStr, int quantity) => GemPurchase.Buy(itemTypeStr, quantity);
}
