using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Reads the player's new counts after the server has accepted an exchange. Until then the price stays set aside and
/// the reward is shown as owned, so that no number on the screen jumps back.
/// </summary>
public sealed class ExchangeSettlement
{
    static readonly TimeSpan _pause = TimeSpan.FromSeconds(1);

    readonly List<ExchangeUnderWay> _accepted = [];
    bool _isRunning;

    static PendingExchanges Exchanges => Game.Own<PendingExchanges>();

    /// <summary>
    /// Reads until all accepted exchanges are settled. One that is accepted meanwhile joins this run, and its own call
    /// ends at once.
    /// </summary>
    /// <returns>True for the call that has settled them all.</returns>
    public async Task<bool> TakeOver(ShopExecuteExchangePayload exchange, QueueItem item)
    {
        _accepted.Add(Exchanges.Find(item, exchange));
        RewardRefresh.ForgetAnswers(DomainsOf(exchange));
        if (_isRunning)
            return false;
        _isRunning = true;
        try
        {
            while (_accepted is [var first, ..])
            {
                ItemIDType asked = Next(first);
                await Read(DomainOf(asked));
                // Exchanges of another account are dropped.
                _accepted.RemoveAll(static accepted =>
                    accepted.State == ExchangeState.Settled || accepted.Item.uid != AuthRuntimeContext.Uid
                );
                // Not counted yet, because the question failed or another exchange is on its way. Then it is asked
                // again.
                if (_accepted.Contains(first) && Next(first) == asked)
                    await Task.Delay(_pause, Game.Current.Clock);
            }
        }
        finally
        {
            _isRunning = false;
        }
        return true;
    }

    /// <summary>The server has refused, so what is known here may be wrong.</summary>
    public static Task ReadAnew(ShopExecuteExchangePayload exchange)
    {
        RewardRefresh.ForgetAnswers(DomainsOf(exchange));
        return RequestRefresh(DomainsOf(exchange));
    }

    async Task Read(Domain place)
    {
        ExchangeUnderWay[] before = [.. _accepted];
        if (place != Domain.None && !await RewardRefresh.TryRead(place))
            return;
        // The answer doesn't change a count for which another exchange is still on its way, so that one isn't settled.
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        foreach (ExchangeUnderWay accepted in before)
            if (accepted.State == ExchangeState.Paid || IsCounted(accepted.Cost))
                Exchanges.Move(accepted, IsCounted(accepted.Reward) ? ExchangeState.Settled : ExchangeState.Paid);

        bool IsCounted(ItemIDType item) => DomainOf(item) == place && !unanswered.Contains(UntoldChanges.NameOf(item));
    }

    /// <summary>The thing that must be counted next.</summary>
    static ItemIDType Next(ExchangeUnderWay accepted) =>
        accepted.State == ExchangeState.Paid ? accepted.Reward : accepted.Cost;

    static Domain DomainsOf(ShopExecuteExchangePayload exchange) =>
        DomainOf(ExchangeUnderWay.CostOf(exchange)) | DomainOf((ItemIDType)exchange.rewardItemIdType);
}
