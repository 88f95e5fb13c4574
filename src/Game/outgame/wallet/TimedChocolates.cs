using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>What the server last told of an account's chocolates, and the one use that is under way.</summary>
public sealed class TimedChocolates
{
    const string Endpoint = "walletUseChocolate",
        WaitingKey = "TimedChocolate.Pending.";

    List<TimedChocolateBatch> _batches = [];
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

    /// <param name="wish">Null only sends what was never answered.</param>
    /// <returns>Whether the wish was granted, or what had waited.</returns>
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

    async Task<bool> Send(ChocolateUseRequest? wish)
    {
        // The answer tells stamina and chocolates as the server counts them, and it must have heard of all that was
        // eaten here.
        bool isTold = await DurableOutboundQueue.TellAll(
            QueueItemType.WalletSpendSatiety,
            QueueItemType.WalletAddSatiety,
            QueueItemType.WalletMutatePersistentCurrency
        );
        if (!isTold)
            return false;
        string key = WaitingKey + AuthRuntimeContext.Uid;
        if ((ReadWaiting(key) ?? wish) is not { } request)
        {
            // Nobody can send it, and as long as it waits, nothing else can be eaten.
            Forget(key);
            return false;
        }
        Store.SetText(key, Game.Own<WireJson>().Write(request));
        // Without a copy, nobody could ask again with the same key after the game was closed.
        if (!Store.Flush())
        {
            if (request == wish)
                Store.Delete(key);
            return false;
        }
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        ServerAnswer<ChocolateUseResponse> answer = await BackendClient.Ask(
            FirebaseHttpClient.Instance.PostAsync<ChocolateUseRequest, ChocolateUseResponse>(
                Endpoint,
                request,
                CancellationToken.None
            )
        );
        // A refusal that is kept would go before every later use, and come again each time.
        if (answer.Said is not null || answer.IsForGood || answer.Refused == "FAILED_PRECONDITION")
            Forget(key);
        if (answer.Granted is not { } told)
            return false;
        Take(told, asked);
        return wish is null || request == wish;
    }

    static ChocolateUseRequest? ReadWaiting(string key)
    {
        if (!Store.Has(key))
            return null;
        try
        {
            return Game.Own<WireJson>().Read<ChocolateUseRequest>(Store.GetText(key));
        }
        catch (WireJsonException problem)
        {
            Log.Warning($"[TimedChocolate] a use that waited can't be read: {problem.Message}");
            return null;
        }
    }

    static void Forget(string key)
    {
        Store.Delete(key);
        Store.Flush();
    }

    void Take(ChocolateUseResponse answer, RewardSettlement.ReadTicket asked)
    {
        List<RewardSettlement.Entry> left =
        [
            RewardSettlement.Entry.Of(ItemIDType.Chocolate, Math.Max(0, answer.normalChocolateCount)),
        ];
        RewardSettlement.ApplyConfirmed(left, freshGrant: !RewardSettlement.IsOvertaken(left, asked));
        UserCurrencyManager.Instance.ApplyWalletSatietyResponse(
            answer.satietyState,
            acceptRunId: false,
            suppressRunIdAssignment: true,
            acceptLegacyServerIssuedSession: false,
            asked
        );
        Take(answer.timedChocolateBatches, answer.serverNowMs);
    }

    void Take(List<TimedChocolateBatch>? batches, long now)
    {
        if (now < _toldMs)
            return;
        _batches = batches ?? [];
        if (now > _toldMs)
        {
            _toldMs = now;
            _toldAt = Game.Current.Clock.SinceStart;
        }
        Changed.Tell("wallet");
    }
}
