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

    readonly List<Accepted> _accepted = [];
    bool _isRunning;

    /// <summary>
    /// Reads until all accepted exchanges are settled. One that is accepted meanwhile joins this run, and its own call
    /// ends at once.
    /// </summary>
    /// <returns>True for the call that has settled them all.</returns>
    public async Task<bool> TakeOver(ShopExecuteExchangePayload exchange, QueueItem item)
    {
        _accepted.Add(new(item, CostOf(exchange), (ItemIDType)exchange.rewardItemIdType));
        RewardRefresh.ForgetAnswers(DomainsOf(exchange));
        if (_isRunning)
            return false;
        _isRunning = true;
        try
        {
            while (_accepted is [var first, ..])
            {
                ItemIDType asked = first.Next;
                await Read(DomainOf(asked));
                // Exchanges of another account are dropped.
                _accepted.RemoveAll(static accepted =>
                    accepted.IsSettled || accepted.Item.uid != AuthRuntimeContext.Uid
                );
                // Not counted yet, because the question failed or another exchange is on its way. Then it is asked
                // again.
                if (_accepted.Contains(first) && first.Next == asked)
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
        Accepted[] before = [.. _accepted];
        if (place != Domain.None && !await RewardRefresh.TryRead(place))
            return;
        // The answer doesn't change a count for which another exchange is still on its way, so that one isn't settled.
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        foreach (Accepted accepted in before)
            accepted.Settle(item => DomainOf(item) == place && !unanswered.Contains(UntoldChanges.NameOf(item)));
    }

    /// <summary>0 when the page has a currency of its own: no count that is read here has changed.</summary>
    static ItemIDType CostOf(ShopExecuteExchangePayload exchange) =>
        exchange.currencyAccountId.Length == 0 ? (ItemIDType)exchange.costItemIdType : 0;

    static Domain DomainsOf(ShopExecuteExchangePayload exchange) =>
        DomainOf(CostOf(exchange)) | DomainOf((ItemIDType)exchange.rewardItemIdType);

    sealed class Accepted(QueueItem item, ItemIDType cost, ItemIDType reward)
    {
        bool _isPaid;

        public QueueItem Item => item;
        public bool IsSettled { get; private set; }

        /// <summary>The thing that must be counted next.</summary>
        public ItemIDType Next => _isPaid ? reward : cost;

        public void Settle(Predicate<ItemIDType> isCounted)
        {
            _isPaid |= isCounted(cost);
            if (!_isPaid)
                return;
            IsSettled = isCounted(reward);
            if (IsSettled)
                Game.Own<PendingExchanges>().Complete(item);
            else
                Game.Own<PendingExchanges>().CountCost(item);
        }
    }
}
