using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// The account's chocolates as the server last told them, and the request to eat some. There is only one such request
/// at a time. It stays on the disk until the server has answered, and until then it is sent instead of any new one.
/// </summary>
public sealed class TimedChocolates : IForgetsAccount
{
    const string WaitingKey = "TimedChocolate.Pending.";

    List<TimedChocolateBatch> _batches = [];

    /// <summary>The server's time when it last told the batches, and when this device has heard it.</summary>
    long _toldMs;
    TimeSpan _toldAt;

    public event Action? Changed;

    public bool IsBusy { get; private set; }

    public bool HasWaiting => AuthRuntimeContext.Uid is { Length: > 0 } uid && Store.Has(WaitingKey + uid);

    public long NowMs => _toldMs == 0 ? 0 : _toldMs + (long)(Game.Current.Clock.SinceStart - _toldAt).TotalMilliseconds;

    public List<TimedChocolateBatch> Fresh
    {
        get
        {
            long now = NowMs;
            return
            [
                .. _batches
                    .Where(batch => batch.count > 0 && batch.expiresAtMs > now)
                    .OrderBy(static batch => batch.expiresAtMs)
                    .ThenBy(static batch => batch.batchId, StringComparer.Ordinal),
            ];
        }
    }

    /// <summary>The number of chocolates that can still be eaten.</summary>
    public int FreshCount => Fresh.Sum(static batch => batch.count);

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    public void Take(InventoryResponse told)
    {
        if (told.serverNowMs > _toldMs)
            Take(told.timedChocolateBatches, told.serverNowMs);
    }

    /// <param name="wish">What the player wants to eat. Null only settles the waiting request.</param>
    /// <returns>
    /// Whether the wish was granted. False if another request had waited, which was sent instead of it. Without a wish,
    /// whether the waiting request was granted.
    /// </returns>
    public async Task<bool> Use(ChocolateUseRequest? wish)
    {
        bool hasNothingToSend = wish is null && !HasWaiting;
        if (hasNothingToSend || IsBusy || AuthRuntimeContext.Uid.Length == 0)
            return false;
        IsBusy = true;
        Changed.Tell("wallet");
        try
        {
            return await Send(wish);
        }
        finally
        {
            IsBusy = false;
            Changed.Tell("wallet");
        }
    }

    void IForgetsAccount.ForgetAccount()
    {
        (_batches, _toldMs) = ([], 0);
        Changed.Tell("wallet");
    }

    async Task<bool> Send(ChocolateUseRequest? wish)
    {
        // The answer replaces the satiety and the chocolates by what the server counts. So it must first know of
        // everything that was eaten here.
        bool isTold = await DurableOutboundQueue.TellAll(
            QueueItemType.WalletSpendSatiety,
            QueueItemType.WalletAddSatiety,
            QueueItemType.WalletMutatePersistentCurrency
        );
        if (!isTold)
            return false;
        string key = WaitingKey + AuthRuntimeContext.Uid;
        if ((StoredJson.Read<ChocolateUseRequest>(key) ?? wish) is not { } request)
        {
            // The waiting request can't be read. If it stayed, the player could never eat again.
            StoredJson.Delete(key);
            return false;
        }
        // If the key isn't on the disk, a repeated try after a restart would have a new key and eat twice.
        if (!StoredJson.Write(key, request))
        {
            if (request == wish)
                Store.Delete(key);
            return false;
        }
        ServerAnswer<ChocolateUseResponse> answer = await RewardClaim.WhenPaid(() =>
            BackendClients.Wallet.UseChocolateAsync(request, CancellationToken.None)
        );
        // A request that is refused for good must not stay either, or it would be sent instead of every later one.
        if (answer.Said is not null || answer.IsForGood || answer.Refused == "FAILED_PRECONDITION")
            StoredJson.Delete(key);
        if (answer.Granted is not { } told)
            return false;
        Take(told, answer.Asked);
        return wish is null || IsSame(request, wish);
    }

    /// <summary>
    /// Whether the player has asked for the same again, because nobody had answered him. He wants it once, and would
    /// try a third time if he read that it has failed.
    /// </summary>
    static bool IsSame(ChocolateUseRequest one, ChocolateUseRequest other) =>
        (one.count, one.batchId, one.mode) == (other.count, other.batchId, other.mode);

    void Take(ChocolateUseResponse answer, RewardSettlement.ReadTicket asked)
    {
        List<RewardSettlement.Entry> left =
        [
            RewardSettlement.Entry.Of(ItemIDType.Chocolate, Math.Max(0, answer.normalChocolateCount)),
        ];
        RewardSettlement.TakeOver(left, asked, isRepeated: false);
        UserCurrencyManager.Instance.Stamina.TakeChange(answer.satietyState, asked);
        Take(answer.timedChocolateBatches, answer.serverNowMs);
    }

    void Take(List<TimedChocolateBatch> batches, long now)
    {
        if (now < _toldMs)
            return;
        _batches = batches;
        if (now > _toldMs)
        {
            _toldMs = now;
            _toldAt = Game.Current.Clock.SinceStart;
        }
        Changed.Tell("wallet");
    }
}
