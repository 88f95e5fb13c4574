using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The five currencies. What the hero earns in play changes them at once, and the server learns of it later; what is
/// bought waits for the server's answer.
/// </summary>
public sealed class CurrencyPurse(UserCurrencyManager purse)
{
    const string StarGem = "StarGem",
        StarSeed = "StarSeed";

    readonly Dictionary<string, Task<WalletMutateCurrencyResponse?>> _underWay = [];

    static ReadBarriers Barriers => Game.Own<ReadBarriers>();
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>
    /// Changes a currency at once. False, and nothing has changed, when there is too little or nobody is signed in.
    /// </summary>
    /// <param name="key">The same for the same earning, however often it is told. Left out, each call counts.</param>
    public bool TryChangeAtOnce(string currency, int delta, string reason, string? key)
    {
        string name = NameOf(currency);
        if (
            delta == 0
            || BalanceOf(name) is not { } balance
            || balance + (long)delta < 0
            || AuthRuntimeContext.Uid.Length == 0
        )
            return false;
        Write(new() { [name] = balance + (long)delta });
        DurableOutboundQueue.Leave(
            QueueItemType.WalletMutateCurrency,
            string.IsNullOrWhiteSpace(key) ? PurseCalls.KeyOf($"walletMutateLocal:{name}:{reason}") : key.Trim(),
            new DurableOutboundQueue.WalletMutateCurrencyPayload
            {
                currency = name,
                delta = delta,
                reason = reason,
            }
        );
        return true;
    }

    /// <summary>
    /// Changes a currency once the server has agreed. False, and nothing has changed, when it refuses or can't be
    /// reached. A caller who asks for the same while it is under way shares its answer, so a press that was made twice
    /// pays once.
    /// </summary>
    public async Task<bool> Change(string currency, int delta, string? reason, bool showLoading, string? key)
    {
        // Two rewards of the same size are two wishes, if the caller can tell them apart.
        string wish = $"{currency}:{delta}:{reason ?? "_"}:{key}";
        if (_underWay.TryGetValue(wish, out Task<WalletMutateCurrencyResponse?>? same))
            return await same is not null;
        RewardSettlement.ReadTicket ticket = Barriers.Capture();
        Task<WalletMutateCurrencyResponse?> asked = Ask(currency, delta, reason, showLoading, key);
        _underWay[wish] = asked;
        WalletMutateCurrencyResponse? answer;
        try
        {
            answer = await asked;
        }
        finally
        {
            _underWay.Remove(wish);
        }
        if (answer is null)
            return false;
        await Take(answer, ticket, (NameOf(currency), delta));
        if (delta > 0)
            Save.MarkPendingCollectionInventoryPin();
        return true;
    }

    /// <summary>
    /// Takes the balances in an answer. A repeated answer tells of the time of the first, and two answers may arrive in
    /// another order than the server gave them. Then it is asked anew, and until it has answered nothing changes.
    /// </summary>
    /// <param name="change">What was asked for, unless it stands in the balance already.</param>
    public Task Take(
        WalletMutateCurrencyResponse answer,
        RewardSettlement.ReadTicket asked,
        (string Currency, int Delta)? change = null
    )
    {
        if (answer.entries is not { } entries)
            return Task.CompletedTask;
        Dictionary<string, long> told = ToBalances(entries);
        int all = told.Count;
        if (answer.idempotent)
            told.Clear();
        else
            Barriers.DropOlder(told, asked);
        bool isDoubtful = told.Count < all;
        TakeExact(told);
        // While another change of the currency has no answer, no balance from the server counts. So this change is
        // added to the balance that is known here.
        if (
            change is { } made
            && UntoldChanges.Unanswered.Contains(made.Currency)
            && BalanceOf(made.Currency) is { } balance
        )
            TakeChange(made.Currency, balance + (long)made.Delta);
        return isDoubtful ? Read(showLoading: false) : Task.CompletedTask;
    }

    /// <summary>Shows star seeds that are on their way. The server tells of them itself.</summary>
    public void ShowStarSeeds(int coming) => Write(new() { [StarSeed] = (long)Save.Server.starSeed + coming });

    public void TakeExact(Dictionary<string, long> told)
    {
        // Marks even the currencies that WriteTold leaves out, since an older answer would know still less of them.
        foreach (string currency in told.Keys)
            Barriers.Mark(ReadBarriers.Of(currency));
        WriteTold(told);
    }

    public async Task<bool> Read(bool showLoading)
    {
        RewardSettlement.ReadTicket ticket = Barriers.Capture();
        ServerAnswer<WalletBalancesResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.GetBalancesAsync(CancellationToken.None),
            showLoading
        );
        if (answer.Said?.entries is not { } entries)
            return false;
        Dictionary<string, long> told = ToBalances(entries);
        Barriers.DropOlder(told, ticket);
        WriteTold(told);
        return true;
    }

    void TakeChange(string currency, long balance)
    {
        Barriers.Mark(ReadBarriers.Of(currency));
        Write(new() { [currency] = balance });
    }

    void WriteTold(Dictionary<string, long> told)
    {
        foreach (string currency in UntoldChanges.Unanswered)
            told.Remove(currency);
        if (told.ContainsKey(StarGem))
            ClaimPendingOverlay.CountStarGems();
        Write(UntoldChanges.AddTo(told));
    }

    static Dictionary<string, long> ToBalances(IEnumerable<WalletBalanceEntry> entries)
    {
        Dictionary<string, long> balances = [];
        foreach (WalletBalanceEntry entry in entries)
            if (!string.IsNullOrEmpty(entry.currency))
                balances[entry.currency] = entry.amount;
        return balances;
    }

    /// <summary>The server's name of a currency, however a caller writes it.</summary>
    static string NameOf(string currency) => AccountItems.Find(currency, ItemPlace.Wallet)?.Name ?? currency;

    static int? BalanceOf(string name) => PlaceOf(name)?.Invoke(Save.Server);

    /// <summary>Where the save keeps a currency. Null for any other name.</summary>
    static CountInSave? PlaceOf(string name) =>
        AccountItems.Find(name) is { Place: ItemPlace.Wallet } known ? known.Count : null;

    void Write(Dictionary<string, long> balances)
    {
        foreach ((string name, long amount) in balances)
            if (PlaceOf(name) is { } place)
                place(Save.Server) = (int)Math.Clamp(amount, 0, int.MaxValue);
        Save.SaveAccountSoon();
        purse.RefreshCurrencyUI();
    }

    async Task<WalletMutateCurrencyResponse?> Ask(
        string currency,
        int delta,
        string? reason,
        bool showLoading,
        string? key
    )
    {
        var request = new WalletMutateCurrencyRequest
        {
            currency = currency,
            delta = delta,
            reason = reason ?? "client",
            idempotencyKey = key ?? "",
        };
        // Each earning counts, so each gets a key of its own, unless the caller has brought one.
        if (delta > 0 && string.IsNullOrEmpty(key))
            request.idempotencyKey = PurseCalls.NewKey;
        ServerAnswer<WalletMutateCurrencyResponse> answer =
            request.idempotencyKey.Length > 0
                ? await BackendClient.Ask(
                    BackendClients.Wallet.MutateCurrencyAsync(request, CancellationToken.None),
                    showLoading
                )
                : await BackendClient.Pay(request, BackendClients.Wallet.MutateCurrencyAsync, showLoading);
        if (answer.Granted is { entries: not null } granted)
            return granted;
        // After a refusal, the balance that is known here must be wrong.
        if (!answer.IsUnanswered)
            Read(showLoading: false).Watch("reading the purse");
        return null;
    }
}
