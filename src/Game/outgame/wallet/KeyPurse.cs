using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The keys to special modes.</summary>
public sealed class KeyPurse(UserCurrencyManager purse) : IThingPlace
{
    /// <summary>How often to check whether a new day has begun.</summary>
    const double LookSeconds = 60;

    double _lookAt;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>
    /// Spends keys at once. False, and nothing has changed, if the player has too few or isn't signed in. New keys come
    /// only from the server.
    /// </summary>
    /// <inheritdoc/>
    public bool TryChangeAtOnce(ItemIDType thing, int amount, string reason, string? key)
    {
        if (amount >= 0 || KeyKind.Of(thing) is not { } kind || AuthRuntimeContext.Uid.Length == 0)
            return false;
        long left = kind.Count(Save.Server) + (long)amount;
        if (left < 0)
            return false;
        kind.Count(Save.Server) = (int)left;
        Tell();
        DurableOutboundQueue.Leave(
            QueueItemType.WalletSpendKey,
            key ?? PurseCalls.KeyOf($"spendKeyLocal:{kind.Name}:{reason}"),
            new DurableOutboundQueue.WalletKeyMutationPayload
            {
                keyType = kind.Name,
                amount = -amount,
                source = reason,
            }
        );
        return true;
    }

    public Task<bool> Change(ItemIDType thing, int amount, string reason, string? key) =>
        amount < 0 ? Spend(thing, -amount, source: reason, key: key) : Add(thing, amount, reason, key: key);

    /// <param name="source">The reason, for the server's records.</param>
    /// <param name="key">Identifies the payment. Without it, only a try that wasn't answered is repeated.</param>
    public async Task<bool> Spend(
        ItemIDType thing,
        int amount,
        bool showLoading = false,
        string source = "spend",
        string? key = null
    )
    {
        if (amount < 1 || KeyKind.Of(thing) is not { } kind)
            return false;
        ServerAnswer<WalletKeyResponse> answer = await BackendClient.Pay(
            Request(kind, amount, source, key),
            BackendClients.Wallet.SpendKeyAsync,
            showLoading
        );
        return TakeChange(answer.Said, answer.Asked, (thing, -amount));
    }

    /// <param name="key">
    /// Identifies the gift, so that it counts only once even if this is called again. Without it, each call counts.
    /// </param>
    public async Task<bool> Add(
        ItemIDType thing,
        int amount,
        string source,
        bool showLoading = false,
        string? key = null
    )
    {
        if (amount < 1 || KeyKind.Of(thing) is not { } kind)
            return false;
        key = string.IsNullOrWhiteSpace(key) ? PurseCalls.NewKey : key;
        ServerAnswer<WalletKeyResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.AddKeyAsync(Request(kind, amount, source, key), CancellationToken.None),
            showLoading
        );
        if (answer.Granted is not null)
            Save.MarkPendingCollectionInventoryPin();
        return TakeChange(answer.Said, answer.Asked, (thing, amount));
    }

    /// <summary>
    /// Reads the keys and refills of a new day when it begins during play. Tries again until the server answers.
    /// </summary>
    public void Look()
    {
        if (!purse.Clock.IsRealOver(_lookAt))
            return;
        long now = DailyResetPolicy.NowUtcMs;
        double untilNextDay = (DailyResetPolicy.NextResetAt(now, 0) - now) / 1000.0 + 1;
        _lookAt = purse.Clock.RealTime + Math.Min(LookSeconds, untilNextDay);
        if (
            Save.Server.lastKeyRefillDate is { Length: > 0 } known
            && known != DailyResetPolicy.DayKey()
            && AuthRuntimeContext.Uid.Length > 0
        )
        {
            Read().Watch("reading the keys of the day");
            purse.Stamina.Read().Watch("reading the refills of the day");
        }
    }

    public async Task<bool> Read(bool showLoading = false)
    {
        ServerAnswer<WalletKeyResponse> told = await BackendClient.Ask(
            BackendClients.Wallet.GetKeysAsync(CancellationToken.None),
            showLoading
        );
        if (told.Granted is not { } answer)
            return false;
        TakeAll(answer, new(told.Asked, isRepeated: false, isChange: false));
        return true;
    }

    /// <summary>Takes over the counts in the answer to a change, even if it is a refusal.</summary>
    /// <param name="granted">The change, unless the known count already includes it.</param>
    /// <returns>Whether the change was granted.</returns>
    public bool TakeChange(WalletKeyResponse? answer, ReadTicket asked, (ItemIDType Key, int Amount)? granted = null)
    {
        if (answer is null)
            return false;
        var told = new ToldBalances(asked, answer.idempotent, isChange: true) { Granted = answer.ok ? granted : null };
        bool isTold = !IsOnlyAnError(answer.error, KeyKind.All.Select(kind => kind.Told(answer)));
        if (isTold)
            TakeAll(answer, told);
        if (!isTold || told.MustBeRead)
            Read().Watch("reading the keys");
        return answer.ok;
    }

    /// <summary>Takes over the counts from an answer about satiety, which tells them too.</summary>
    internal void TakeWithSatiety(WalletSatietyResponse answer, ToldBalances told)
    {
        var counts = KeyKind.All.ToDictionary(static kind => kind.Item, kind => kind.ToldWithSatiety(answer));
        if (!IsOnlyAnError(answer.error, counts.Values))
            Write(told, counts);
    }

    /// <summary>
    /// Takes over the counts in an answer about a special mode. Such a one tells the present counts even when it is
    /// repeated, but it may come late: then they are read.
    /// </summary>
    public void TakePresent(Dictionary<ItemIDType, int> counts, ReadTicket asked)
    {
        var told = new ToldBalances(asked, isRepeated: false, isChange: true);
        Write(told, counts);
        if (told.MustBeRead)
            Read().Watch("reading the keys");
    }

    void TakeAll(WalletKeyResponse answer, ToldBalances told)
    {
        // What a repeated answer says of the day may be of an earlier one.
        if (!answer.idempotent)
            TakeDay(answer);
        Write(told, KeyKind.All.ToDictionary(static kind => kind.Item, kind => kind.Told(answer)));
    }

    static void TakeDay(WalletKeyResponse answer)
    {
        ServerAuthorityData server = Save.Server;
        foreach (KeyKind kind in KeyKind.All)
            kind.Entries(server) = kind.ToldEntries(answer);
        if (answer.lastKeyRefillDate.Length > 0)
            server.lastKeyRefillDate = answer.lastKeyRefillDate;
        server.lastEventModeAdEntryDate = answer.lastEventModeAdEntryDate;
    }

    void Write(ToldBalances told, Dictionary<ItemIDType, int> counts)
    {
        foreach ((ItemIDType key, int count) in counts)
            if (AccountItems.Of(key) is { Place: ItemPlace.Keys } known)
                told.Take(known, count);
        Tell();
    }

    /// <summary>
    /// Whether an answer is a refusal that doesn't tell the keys. Its counts are all 0, as if the player had none.
    /// </summary>
    static bool IsOnlyAnError(string error, IEnumerable<int> counts) =>
        error.Length > 0 && counts.All(static count => count == 0);

    void Tell()
    {
        Save.SaveAccountSoon();
        purse.RefreshCurrencyUI();
    }

    static WalletKeyMutationRequest Request(KeyKind kind, int amount, string source, string? key) =>
        new()
        {
            keyType = kind.Name,
            amount = amount,
            source = source,
            idempotencyKey = key ?? "",
        };
}
