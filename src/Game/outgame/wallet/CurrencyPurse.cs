using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The five currencies. What the hero earns in a run is added at once, and the server learns of it later. A purchase
/// waits for the server's answer.
/// </summary>
public sealed class CurrencyPurse(UserCurrencyManager purse) : IThingPlace
{
    /// <summary>Changes that wait for the server's answer, by what was asked for.</summary>
    readonly Dictionary<string, Task<ServerAnswer<WalletMutateCurrencyResponse>>> _underWay = [];

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>
    /// Changes a currency at once. False, and nothing has changed, if the player has too little or isn't signed in.
    /// </summary>
    /// <inheritdoc/>
    public bool TryChangeAtOnce(ItemIDType thing, int amount, string reason, string? key)
    {
        string name = $"{thing}";
        if (
            amount == 0
            || BalanceOf(name) is not { } balance
            || balance + (long)amount < 0
            || AuthRuntimeContext.Uid.Length == 0
        )
            return false;
        Write(new() { [name] = balance + (long)amount });
        DurableOutboundQueue.Leave(
            QueueItemType.WalletMutateCurrency,
            string.IsNullOrWhiteSpace(key) ? PurseCalls.KeyOf($"walletMutateLocal:{name}:{reason}") : key.Trim(),
            new DurableOutboundQueue.WalletMutateCurrencyPayload
            {
                currency = name,
                delta = amount,
                reason = reason,
            }
        );
        return true;
    }

    public Task<bool> Change(ItemIDType thing, int amount, string reason, string? key) =>
        Change(thing, amount, reason, key, showLoading: false);

    /// <summary>
    /// Changes a currency once the server has agreed. False, and nothing has changed, if it refuses or can't be
    /// reached. A second call for the same change shares the answer of the first while that is on its way, so a player
    /// who presses twice pays once.
    /// </summary>
    public async Task<bool> Change(ItemIDType thing, int amount, string? reason, string? key, bool showLoading)
    {
        string name = $"{thing}";
        // The key is part of it, since two rewards of the same size may be two different ones.
        string wish = $"{name}:{amount}:{reason ?? "_"}:{key}";
        if (_underWay.TryGetValue(wish, out Task<ServerAnswer<WalletMutateCurrencyResponse>>? same))
            return (await same).Granted is { entries: not null };
        ServerAnswer<WalletMutateCurrencyResponse> told;
        try
        {
            told = await (_underWay[wish] = Ask(name, amount, reason, showLoading, key));
        }
        finally
        {
            _underWay.Remove(wish);
        }
        if (told.Granted is not { entries: not null } answer)
        {
            // A refusal means that the balance known here is wrong.
            if (!told.IsUnanswered)
                Read().Watch("reading the purse");
            return false;
        }
        await Take(answer, told.Asked, (name, amount));
        if (amount > 0)
            Save.MarkPendingCollectionInventoryPin();
        return true;
    }

    /// <summary>
    /// Spends what something costs while the player waits. False, and nothing is taken, if he has too few or the server
    /// can't be reached.
    /// </summary>
    /// <param name="reason">For the server's records.</param>
    public Task<bool> Spend(Price price, string reason) =>
        Change(price.Thing, -price.Amount, reason, key: null, showLoading: true);

    /// <summary>Takes over a balance that came in an answer about something else.</summary>
    public Task Take(ItemIDType currency, int balance, ReadTicket asked, bool isRepeated) =>
        Take(
            new() { idempotent = isRepeated, entries = [new() { currency = $"{currency}", amount = balance }] },
            asked
        );

    /// <summary>
    /// Takes over the balances in an answer, unless they may be old: the server has repeated an earlier answer, or a
    /// newer one has arrived first. In that case the balances are read again.
    /// </summary>
    /// <param name="change">The change that was granted, unless the known balance already includes it.</param>
    public Task Take(WalletMutateCurrencyResponse answer, ReadTicket asked, (string Currency, int Delta)? change = null)
    {
        if (answer.entries is not { } entries)
            return Task.CompletedTask;
        Dictionary<string, long> told = ToBalances(entries);
        int all = told.Count;
        if (answer.idempotent)
            told.Clear();
        else
            RewardSettlement.DropReadProtectedBalances(told, asked);
        bool isDoubtful = told.Count < all;
        TakeExact(told);
        // While another change of this currency waits for its answer, TakeExact ignores the server's balance. So the
        // granted change is added to the balance that is known here.
        if (
            change is { } made
            && UntoldChanges.Unanswered.Contains(made.Currency)
            && BalanceOf(made.Currency) is { } balance
        )
            TakeChange(made.Currency, balance + (long)made.Delta);
        return isDoubtful ? Read() : Task.CompletedTask;
    }

    /// <summary>Adds star seeds that the server will pay soon. Its next balance will include them.</summary>
    public void ShowStarSeeds(int coming) =>
        Write(new() { [UntoldChanges.Seeds] = (long)Save.Server.starSeed + coming });

    /// <summary>
    /// Takes over balances that are certainly newer than any others. Those in an answer may not be: `Take` looks after
    /// that.
    /// </summary>
    public void TakeExact(Dictionary<string, long> told)
    {
        // Marks even the currencies that WriteTold leaves out, since older answers must not be used for them either.
        foreach (string currency in told.Keys)
            RewardSettlement.MarkExact(RewardSettlement.WalletBarrierKey(currency));
        WriteTold(told);
    }

    public async Task<bool> Read(bool showLoading = false)
    {
        ServerAnswer<WalletBalancesResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.GetBalancesAsync(CancellationToken.None),
            showLoading
        );
        if (answer.Said?.entries is not { } entries)
            return false;
        Dictionary<string, long> told = ToBalances(entries);
        RewardSettlement.DropReadProtectedBalances(told, answer.Asked);
        WriteTold(told);
        return true;
    }

    void TakeChange(string currency, long balance)
    {
        RewardSettlement.MarkExact(RewardSettlement.WalletBarrierKey(currency));
        Write(new() { [currency] = balance });
    }

    /// <summary>
    /// Writes balances of the server, and adds the changes that it doesn't know yet. Leaves out currencies with a
    /// change that was sent but not answered: nobody knows whether the balance includes it.
    /// </summary>
    void WriteTold(Dictionary<string, long> told)
    {
        foreach (string currency in UntoldChanges.Unanswered)
            told.Remove(currency);
        if (told.ContainsKey(nameof(ItemIDType.StarGem)))
            ClaimPendingOverlay.Claims.CountGems();
        Write(UntoldChanges.AddTo(told));
    }

    static Dictionary<string, long> ToBalances(IEnumerable<WalletBalanceEntry> entries)
    {
        Dictionary<string, long> balances = [];
        foreach (WalletBalanceEntry entry in entries)
            balances[entry.currency] = entry.amount;
        return balances;
    }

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

    static Task<ServerAnswer<WalletMutateCurrencyResponse>> Ask(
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
        // Two gains of the same size are never a repeated try, so each gets a new key. A price is paid by Pay(), which
        // reuses the key of a try that wasn't answered.
        if (delta > 0 && string.IsNullOrEmpty(key))
            request.idempotencyKey = PurseCalls.NewKey;
        return request.idempotencyKey.Length > 0
            ? BackendClient.Ask(BackendClients.Wallet.MutateCurrencyAsync(request, CancellationToken.None), showLoading)
            : BackendClient.Pay(request, BackendClients.Wallet.MutateCurrencyAsync, showLoading);
    }
}
