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
        amount < 0 ? Spend(thing, -amount, source: reason) : Add(thing, amount, reason, key: key);

    /// <param name="source">The reason, for the server's records.</param>
    public async Task<bool> Spend(ItemIDType thing, int amount, bool showLoading = false, string source = "spend")
    {
        if (amount < 1 || KeyKind.Of(thing) is not { } kind)
            return false;
        ServerAnswer<WalletKeyResponse> answer = await BackendClient.Pay(
            Request(kind, amount, source),
            BackendClients.Wallet.SpendKeyAsync,
            showLoading
        );
        return Take(answer.Said, answer.Asked);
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
        WalletKeyMutationRequest request = Request(kind, amount, source);
        request.idempotencyKey = string.IsNullOrWhiteSpace(key) ? PurseCalls.NewKey : key;
        ServerAnswer<WalletKeyResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.AddKeyAsync(request, CancellationToken.None),
            showLoading
        );
        if (answer.Granted is not null)
            Save.MarkPendingCollectionInventoryPin();
        return Take(answer.Said, answer.Asked);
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
        // Leaves out keys whose count may be older than what is known here.
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        TakeCounts(answer, kind =>
            !unanswered.Contains(kind.Name) && !RewardSettlement.IsProtectedFromRead(kind.Barrier, told.Asked)
        );
        return true;
    }

    /// <summary>Takes over the counts in the answer to a change, even if it is a refusal.</summary>
    /// <returns>Whether the change was granted.</returns>
    public bool Take(WalletKeyResponse? answer, ReadTicket asked)
    {
        if (answer is null)
            return false;
        // The counts may be old or missing, so they are read again.
        if (
            answer.idempotent
            || KeyKind.All.Any(kind => RewardSettlement.IsProtectedFromRead(kind.Barrier, asked))
            || IsOnlyAnError(answer.error, KeyKind.All.Select(kind => kind.Told(answer)))
        )
        {
            Read().Watch("reading the keys");
            return answer.ok;
        }
        foreach (KeyKind kind in KeyKind.All)
            RewardSettlement.MarkExact(kind.Barrier);
        TakeCounts(answer, static _ => true);
        return answer.ok;
    }

    /// <summary>Takes over the counts from an answer about satiety, which tells them too.</summary>
    public void Take(WalletSatietyResponse answer)
    {
        var told = KeyKind.All.ToDictionary(static kind => kind.Item, kind => kind.ToldWithSatiety(answer));
        if (!IsOnlyAnError(answer.error, told.Values))
            TakeExact(told);
    }

    /// <summary>
    /// Takes over the counts from the answer to another call. Leaves out keys with a change that wasn't answered yet;
    /// the answer to that change will tell their count.
    /// </summary>
    public void TakeExact(Dictionary<ItemIDType, int> told)
    {
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        foreach ((ItemIDType thing, int count) in told)
        {
            if (KeyKind.Of(thing) is not { } kind || unanswered.Contains(kind.Name))
                continue;
            RewardSettlement.MarkExact(kind.Barrier);
            kind.Count(Save.Server) = UntoldChanges.AddTo(count, kind.Name);
        }
        Tell();
    }

    void TakeCounts(WalletKeyResponse answer, Func<KeyKind, bool> isNews)
    {
        ServerAuthorityData server = Save.Server;
        foreach (KeyKind kind in KeyKind.All)
        {
            if (isNews(kind))
                kind.Count(server) = UntoldChanges.AddTo(kind.Told(answer), kind.Name);
            kind.Entries(server) = kind.ToldEntries(answer);
        }
        if (answer.lastKeyRefillDate.Length > 0)
            server.lastKeyRefillDate = answer.lastKeyRefillDate;
        server.lastEventModeAdEntryDate = answer.lastEventModeAdEntryDate;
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

    static WalletKeyMutationRequest Request(KeyKind kind, int amount, string source) =>
        new()
        {
            keyType = kind.Name,
            amount = amount,
            source = source,
        };
}
