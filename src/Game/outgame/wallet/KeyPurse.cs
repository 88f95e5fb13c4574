using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The keys to special modes.</summary>
public sealed class KeyPurse(UserCurrencyManager purse)
{
    public const string Golden = "goldenKey",
        Dimension = "dimensionKey",
        Root = "rootKey";

    /// <summary>Seconds between two looks at the day, when it doesn't end sooner.</summary>
    const double LookSeconds = 60;

    static readonly IReadOnlyList<string> _all = [Golden, Dimension, Root];

    double _lookAt;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>
    /// The server's name of a key, which older releases and other callers write as "golden_key" or "GoldenKey". The
    /// name of anything else only loses the blanks around it.
    /// </summary>
    public static string NameOf(string? keyType)
    {
        string said = keyType?.Trim() ?? "";
        return AccountItems
            .In(ItemPlace.Keys)
            .FirstOrDefault(key => said == AccountItems.Underlined(key.Item) || said == $"{key.Item}")
            ?.Name
            ?? said;
    }

    /// <summary>Whether the server knows a key by exactly this name.</summary>
    public static bool IsKey(string name) => _all.Contains(name);

    /// <summary>Whether an answer is a refusal that says nothing of the keys. It reads as if there were none.</summary>
    public static bool IsOnlyAnError(string error, int golden, int dimension, int root) =>
        !string.IsNullOrEmpty(error) && (golden, dimension, root) == (0, 0, 0);

    /// <summary>Writes a count into the save. The caller tells the listeners, once he has written all counts.</summary>
    public static void Write(string name, int count) => PlaceOf(name)(Save.Server) = count;

    /// <summary>
    /// Spends keys at once. False, and nothing has changed, when there are too few or nobody is signed in.
    /// </summary>
    /// <param name="keyType">As the game writes it: "golden_key".</param>
    public bool TrySpendAtOnce(string keyType, int amount, string source)
    {
        string name = NameOf(keyType.ToLowerInvariant());
        if (!IsKey(name) || amount < 1 || CountOf(name) < amount || AuthRuntimeContext.Uid.Length == 0)
            return false;
        Write(name, CountOf(name) - amount);
        Tell();
        DurableOutboundQueue.Leave(
            QueueItemType.WalletSpendKey,
            PurseCalls.KeyOf($"spendKeyLocal:{name}:{source}"),
            new DurableOutboundQueue.WalletKeyMutationPayload
            {
                keyType = name,
                amount = amount,
                source = source,
            }
        );
        return true;
    }

    /// <param name="source">For those who read the books.</param>
    public async Task<bool> Spend(string keyType, int amount, bool showLoading, string source = "spend")
    {
        if (amount < 1)
            return false;
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        ServerAnswer<WalletKeyResponse> answer = await BackendClient.Pay(
            Request(keyType, amount, source),
            BackendClients.Wallet.SpendKeyAsync,
            showLoading
        );
        return Take(answer.Said, asked);
    }

    /// <param name="key">The same for the same gift, however often it is asked for. Left out, each call counts.</param>
    public async Task<bool> Add(string keyType, int amount, string source, bool showLoading, string? key = null)
    {
        if (amount < 1)
            return false;
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        WalletKeyMutationRequest request = Request(keyType, amount, source);
        request.idempotencyKey = string.IsNullOrWhiteSpace(key) ? PurseCalls.NewKey : key;
        ServerAnswer<WalletKeyResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.AddKeyAsync(request, CancellationToken.None),
            showLoading
        );
        if (answer.Granted is not null)
            Save.MarkPendingCollectionInventoryPin();
        return Take(answer.Said, asked);
    }

    /// <summary>
    /// Reads the keys and refills that each day brings. A player sees them at once when a day ends during play; a
    /// server that is away is asked again.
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
            Read(showLoading: false).Watch("reading the keys of the day");
            purse.Stamina.Read(showLoading: false).Watch("reading the refills of the day");
        }
    }

    public async Task<bool> Read(bool showLoading)
    {
        RewardSettlement.ReadTicket ticket = RewardSettlement.CaptureReadTicket();
        ServerAnswer<WalletKeyResponse> told = await BackendClient.Ask(
            BackendClients.Wallet.GetKeysAsync(CancellationToken.None),
            showLoading
        );
        if (told.Granted is not { } answer)
            return false;
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        TakeCounts(answer, name =>
            !unanswered.Contains(name)
            && !RewardSettlement.IsProtectedFromRead(RewardSettlement.KeyBarrierKey(name), ticket)
        );
        return true;
    }

    /// <summary>Takes the counts in an answer. A refusal tells them, too.</summary>
    public bool Take(WalletKeyResponse? answer, RewardSettlement.ReadTicket asked)
    {
        if (answer is null)
            return false;
        // A repeated answer tells of the time of the first, and another one may have overtaken it.
        if (
            answer.idempotent
            || _all.Any(name => RewardSettlement.IsProtectedFromRead(RewardSettlement.KeyBarrierKey(name), asked))
            || IsOnlyAnError(answer.error, answer.goldenKey, answer.dimensionKey, answer.rootKey)
        )
        {
            Read(showLoading: false).Watch("reading the keys");
            return answer.ok;
        }
        foreach (string name in _all)
            RewardSettlement.MarkExact(RewardSettlement.KeyBarrierKey(name));
        TakeCounts(answer, static _ => true);
        return answer.ok;
    }

    /// <summary>
    /// Takes the counts that the answer to another call tells, but for keys with a change that has no answer yet. The
    /// answer to that change tells their count.
    /// </summary>
    public void TakeExact(int golden, int dimension, int root)
    {
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        foreach ((string name, int told) in Named(golden, dimension, root))
        {
            if (unanswered.Contains(name))
                continue;
            RewardSettlement.MarkExact(RewardSettlement.KeyBarrierKey(name));
            Write(name, UntoldChanges.AddTo(told, name));
        }
        Tell();
    }

    void TakeCounts(WalletKeyResponse answer, Func<string, bool> isNews)
    {
        foreach ((string name, int told) in Named(answer.goldenKey, answer.dimensionKey, answer.rootKey))
            if (isNews(name))
                Write(name, UntoldChanges.AddTo(told, name));
        ServerAuthorityData server = Save.Server;
        if (!string.IsNullOrEmpty(answer.lastKeyRefillDate))
            server.lastKeyRefillDate = answer.lastKeyRefillDate;
        server.lastEventModeAdEntryDate = answer.lastEventModeAdEntryDate;
        server.dailyEventModeAdGoldenKeyCount = answer.dailyEventModeAdGoldenKeyCount;
        server.dailyEventModeAdDimensionKeyCount = answer.dailyEventModeAdDimensionKeyCount;
        server.dailyEventModeAdRootKeyCount = answer.dailyEventModeAdRootKeyCount;
        Tell();
    }

    void Tell()
    {
        Save.SaveAccountSoon();
        purse.RefreshCurrencyUI();
    }

    static WalletKeyMutationRequest Request(string keyType, int amount, string source) =>
        new()
        {
            keyType = NameOf(keyType),
            amount = amount,
            source = source,
        };

    static (string Name, int Count)[] Named(int golden, int dimension, int root) =>
        [(Golden, golden), (Dimension, dimension), (Root, root)];

    static int CountOf(string name) => PlaceOf(name)(Save.Server);

    static CountInSave PlaceOf(string name) => AccountItems.Find(name)!.Count!; // Each of the three is counted.
}
