/*
 * Answers whether a purchase can go ahead: if the balance is short while a settlement is pending,
 * it starts a flush and a reread, then polls until nothing is pending.
 */
using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Waits a few seconds until the player's last rewards are counted, so that he can buy something with them.
/// </summary>
sealed class SpendWait(string currency, Func<int> balance, Func<bool>? isSameView)
{
    /// <summary>
    /// 80 delays of 100 ms make about 8 seconds at most.
    /// </summary>
    const int Steps = 80,
        StepMilliseconds = 100;

    bool IsMoreToCome => HasPendingSettlement(currency);

    public async Task<SpendGate> Ask(int cost)
    {
        if (balance() >= cost)
            return SpendGate.Proceed;
        if (!IsMoreToCome)
            return SpendGate.Shortage;
        DurableOutboundQueue.TryFlushAsync(AuthRuntimeContext.Uid).Watch("sending claims");
        Game.Own<RewardRefresh>().ReadIfUnsettled(DomainOf(currency));
        for (int step = 0; step < Steps && IsMoreToCome; step++)
        {
            await Task.Delay(TimeSpan.FromMilliseconds(StepMilliseconds), Game.Current.Clock);
            if (isSameView?.Invoke() == false)
                return SpendGate.Abandoned;
        }
        // The balance is read again first, so it outranks a settlement still pending; Shortage
        // needs both too little and nothing pending.
        return balance() >= cost ? SpendGate.Proceed
            : IsMoreToCome ? SpendGate.RetryLater
            : SpendGate.Shortage;
    }
}
