using Engine;
using OutGame.Backend;

/// <summary>What costs nothing today: star gems, and a box that rests in between.</summary>
public partial class ShopManager
{
    public event Action? OnDailyStarGemStatusChanged
    {
        add => Gems.Changed += value;
        remove => Gems.Changed -= value;
    }

    public event Action? OnFreeGachaStatusChanged
    {
        add => Box.Changed += value;
        remove => Box.Changed -= value;
    }

    public bool DailyStarGemStatusFetched => Gems.IsKnown;
    public bool DailyStarGemCanClaim => Gems.CanClaim;

    /// <summary>0 while a claim is possible, or nobody knows.</summary>
    public double DailyStarGemRemainingSeconds => Gems.SecondsLeft;

    /// <summary>Of the claim that goes into the queue.</summary>
    public static string GetDailyStarGemClaimDateKey() => DailyGemGift.Day;

    public Task RefreshDailyStarGemStatusAsync() => Gems.Read();

    /// <summary>Right after the queue has taken the claim.</summary>
    public void MarkDailyStarGemClaimedOptimistic() => Gems.MarkTaken();

    /// <summary>For when the queue doesn't take it. Null when the server can't be reached.</summary>
    public Task<MembershipClaimDailyStarGemResponse?> ClaimDailyStarGemAsync() => Gems.Claim();

    /// <summary>The server has answered a claim of today's gems that waited in the queue.</summary>
    /// <param name="newStarGemBalance">0 when it isn't told.</param>
    /// <param name="newAccelerationTicketBalance">-1 when it isn't told.</param>
    public void ApplyDailyStarGemServerResult(long newStarGemBalance, int newAccelerationTicketBalance)
    {
        RewardSettlement.ApplyConfirmed(
            DailySupply.From(newStarGemBalance > 0 ? newStarGemBalance : -1, newAccelerationTicketBalance),
            freshGrant: true
        );
        if (Gems.IsKnown)
            Gems.Read().Watch("asking for the gems of the day");
    }

    public bool FreeGachaStatusFetched => Box.IsKnown;
    public int FreeGachaOpensUsedToday => Box.OpenedToday;
    public int FreeGachaOpensRemainingToday => Box.LeftToday;
    public double FreeGachaRemainingSeconds => Box.SecondsLeft;

    public Task RefreshFreeGachaStatusAsync() => Box.Read();

    /// <summary>Somebody opens it. What is left then is asked for afterwards.</summary>
    public void MarkFreeGachaStatusDirty() => Box.Doubt();
}
