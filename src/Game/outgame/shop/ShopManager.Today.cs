using Engine;
using OutGame.Backend;

/// <summary>What costs nothing today: star gems, and a box that rests in between.</summary>
public partial class ShopManager
{
    public event Action? OnFreeGachaStatusChanged
    {
        add => Box.Changed += value;
        remove => Box.Changed -= value;
    }

    public Task RefreshDailyStarGemStatusAsync() => Gems.Read();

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

    public Task RefreshFreeGachaStatusAsync() => Box.Read();

    /// <summary>A box is being opened. What is left afterwards has to be read anew.</summary>
    public void MarkFreeGachaStatusDirty() => Box.Doubt();
}
