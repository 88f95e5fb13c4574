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
            || PlaceOf(thing) is not { } place
            || place(Save.Server) + (long)amount < 0
            || AuthRuntimeContext.Uid.Length == 0
        )
            return false;
        Add(place, amount);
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
    /// reached.
    /// </summary>
    /// <param name="key">
    /// Identifies the change. Without one, two equal changes at the same time are taken for two presses and count once,
    /// so whoever may give the same twice at a time needs keys.
    /// </param>
    public async Task<bool> Change(ItemIDType thing, int amount, string? reason, string? key, bool showLoading) =>
        (await Make(thing, amount, reason, key, showLoading)).Granted is { entries: not null };

    /// <summary>
    /// Spends what something costs while the player waits. False if he has too few or the server doesn't answer. Then
    /// he has read why.
    /// </summary>
    /// <param name="reason">For the server's records.</param>
    public async Task<bool> Spend(Price price, string reason)
    {
        ServerAnswer<WalletMutateCurrencyResponse> told = await Make(
            price.Thing,
            -price.Amount,
            reason,
            key: null,
            showLoading: true
        );
        if (told.Granted is { entries: not null })
            return true;
        // The server gives no reason, but the balance. The player may have spent the rest on another device.
        if (told.Said is { } refusal && refusal.balance < price.Amount)
            Price.TellShortage(price.Thing);
        else
            Refusals.TellUnpaid(told.Refused);
        return false;
    }

    /// <summary>Whether <see cref="Spend"/> was asked for the same before, and nobody knows what came of it.</summary>
    public static bool IsUnheard(Price price, string reason) =>
        Game.Own<Payments>().IsUnheard(RequestOf($"{price.Thing}", -price.Amount, reason, key: null));

    /// <summary>Takes over a balance that came in an answer about something else.</summary>
    public Task TakeBalance(ItemIDType currency, long balance, ReadTicket asked, bool isRepeated) =>
        TakeChange(
            new() { idempotent = isRepeated, entries = [new() { currency = $"{currency}", amount = balance }] },
            asked
        );

    /// <summary>
    /// Takes over the balances in the answer to a change. If some of them may be old, they are read again.
    /// </summary>
    /// <param name="granted">The change, unless the known balance already includes it.</param>
    public Task TakeChange(
        WalletMutateCurrencyResponse answer,
        ReadTicket asked,
        (ItemIDType Currency, int Amount)? granted = null
    )
    {
        if (answer.entries is not { } entries)
            return Task.CompletedTask;
        var told = new ToldBalances(asked, answer.idempotent, isChange: true) { Granted = granted };
        Write(told, entries.Select(static entry => (entry.currency, entry.amount)));
        return told.MustBeRead ? RewardSettlement.Reread(RewardSettlement.Domain.Wallet) : Task.CompletedTask;
    }

    /// <summary>Adds star seeds that the server will pay soon. Its next balance will include them.</summary>
    public void ShowStarSeeds(int coming) => Add(static own => ref own.starSeed, coming);

    public async Task<bool> Read(bool showLoading = false)
    {
        ServerAnswer<WalletBalancesResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.GetBalancesAsync(CancellationToken.None),
            showLoading
        );
        if (answer.Said?.entries is not { } entries)
            return false;
        Write(
            new(answer.Asked, isRepeated: false, isChange: false),
            entries.Select(static entry => (entry.currency, entry.amount))
        );
        return true;
    }

    /// <inheritdoc cref="Change(ItemIDType, int, string?, string?, bool)"/>
    async Task<ServerAnswer<WalletMutateCurrencyResponse>> Make(
        ItemIDType thing,
        int amount,
        string? reason,
        string? key,
        bool showLoading
    )
    {
        string name = $"{thing}";
        string wish = $"{name}:{amount}:{reason ?? "_"}:{key}";
        if (_underWay.TryGetValue(wish, out Task<ServerAnswer<WalletMutateCurrencyResponse>>? same))
            return await same;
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
            // The balance known here is wrong after a refusal, and may be without an answer.
            RewardSettlement.RecoverAuthority(RewardSettlement.Domain.Wallet);
            return told;
        }
        await TakeChange(answer, told.Asked, (thing, amount));
        if (amount > 0)
            Save.MarkPendingCollectionInventoryPin();
        else if (string.IsNullOrEmpty(key))
            Game.Own<Payments>().ForgetOnceSaved().Watch("forgetting a payment");
        return told;
    }

    void Write(ToldBalances told, IEnumerable<(string Currency, long Balance)> balances)
    {
        foreach ((string currency, long balance) in balances)
            if (AccountItems.Find(currency, ItemPlace.Wallet) is { } known)
                told.Take(known, balance);
        Tell();
    }

    /// <summary>Where the save keeps a currency. Null for anything else.</summary>
    static CountInSave? PlaceOf(ItemIDType thing) =>
        AccountItems.Of(thing) is { Place: ItemPlace.Wallet } known ? known.Count : null;

    void Add(CountInSave currency, int amount)
    {
        ref int balance = ref currency(Save.Server);
        balance = (int)Math.Clamp(balance + (long)amount, 0, int.MaxValue);
        Tell();
    }

    void Tell()
    {
        Save.SaveAccountSoon();
        purse.RefreshCurrencyUI();
    }

    static async Task<ServerAnswer<WalletMutateCurrencyResponse>> Ask(
        string currency,
        int delta,
        string? reason,
        bool showLoading,
        string? key
    )
    {
        WalletMutateCurrencyRequest request = RequestOf(currency, delta, reason, key);
        // Nobody tries again to get a gain that wasn't answered. So the next one is another, and needs a new key. Pay()
        // pays a price, and reuses the key of such a try.
        if (delta > 0 && string.IsNullOrEmpty(key))
            request.idempotencyKey = PurseCalls.NewKey;
        if (request.idempotencyKey.Length == 0)
        {
            Payments all = Game.Own<Payments>();
            Payment payment = all.Open(request);
            payment.EndsLater = true;
            return await all.Pay(
                payment,
                () => BackendClients.Wallet.MutateCurrencyAsync(request, CancellationToken.None),
                showLoading
            );
        }
        // Pay() does this by itself.
        if (delta < 0)
            await PurseCalls.TellEarned(currency);
        return await BackendClient.Ask(
            BackendClients.Wallet.MutateCurrencyAsync(request, CancellationToken.None),
            showLoading
        );
    }

    static WalletMutateCurrencyRequest RequestOf(string currency, int delta, string? reason, string? key) =>
        new()
        {
            currency = currency,
            delta = delta,
            reason = reason ?? "client",
            idempotencyKey = key ?? "",
        };
}
