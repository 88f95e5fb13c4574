using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Reads from the server what no answer has told, in a fixed order and never twice at the same time. It goes on until
/// there is an answer, so nobody else has to wait for the line.
/// </summary>
sealed class RewardRefresh
{
    const float FirstPauseSeconds = 15,
        LongestPauseSeconds = 600;

    const Domain InBag = Domain.Persistent | Domain.Character | Domain.Inventory | Domain.Stone;

    /// <summary>The fields by which the server recognises a repeated change.</summary>
    static readonly IReadOnlyList<string> _keys = ["idempotencyKey", "attemptId", "claimId", "grantId"];

    readonly MailService.RewardSyncCoalescer _runs;

    /// <summary>
    /// The domains that still have to be read, that are being read, whose last reading has failed, and that a lost
    /// answer may have told of. The last two are read after a pause.
    /// </summary>
    Domain _requested,
        _running,
        _unsettled,
        _doubted;

    /// <summary>Until what has failed is read again. Longer each time, since the line may be gone for hours.</summary>
    float _pauseSeconds = FirstPauseSeconds;
    bool _isWaiting;

    static ServerConnection Server => Game.Of<ServerConnection>();

    /// <summary>How many stones and other things the player has in his bag, always in the same order.</summary>
    static List<int> Bag =>
        [
            StoneManager.Instance.Inventory.Count,
            .. AccountItems
                .All.Where(static known => ItemManager.LiesInBag(known.Item))
                .Select(static known => ItemManager.Instance.GetItemCount(known.Item)),
        ];

    public RewardRefresh() =>
        _runs = new((_, _) => Run(), static () => AccountScopedCacheCoordinator.CurrentGeneration);

    public Task Request(Domain domains)
    {
        if (domains == Domain.None)
            return Task.CompletedTask;
        _requested |= domains;
        return _runs.RequestAsync(silent: true);
    }

    public void RequestLater(Domain domains)
    {
        _doubted |= domains;
        ReadAgainLater();
    }

    /// <summary>
    /// Called for each request without an answer. If it was to change something, the server may have taken a price for
    /// it or given something, so all counts are read. Only what waits in the queue is sent until there is an answer.
    /// </summary>
    public void ReadAfterLost(object request)
    {
        Type type = request.GetType();
        bool isChange = _keys.Any(name =>
            type.GetField(name)?.GetValue(request) is string { Length: > 0 } key && !DurableOutboundQueue.Holds(key)
        );
        if (isChange)
            RequestLater(~Domain.None);
    }

    public bool IsPending(Domain domains) => ((_requested | _running | _unsettled) & domains) != Domain.None;

    /// <summary>
    /// Called when the player seems to have too little. Reads this domain again if that has failed the last time.
    /// </summary>
    public void ReadIfUnsettled(Domain domain)
    {
        if ((_unsettled & ~(_requested | _running) & domain) != Domain.None)
            Request(domain).Watch("asking for the purse");
    }

    /// <summary>Drops the cached answers about these domains.</summary>
    public static void ForgetAnswers(Domain domains) =>
        BackendClients.InvalidateRewardAuthorityReadCaches(
            wallet: (domains & (Domain.Wallet | Domain.Keys | Domain.Satiety | Domain.Persistent)) != Domain.None,
            character: domains.HasFlag(Domain.Character),
            inventory: domains.HasFlag(Domain.Inventory)
        );

    /// <summary>False if the server doesn't answer, or if something fails while the answer is taken.</summary>
    public static async Task<bool> TryRead(Domain domain)
    {
        try
        {
            return RewardPlace.Of(domain) is { } place && await place.Read();
        }
        catch (Exception problem)
        {
            Log.Warning($"[RewardSettlement] {domain} refresh failed: {problem.GetType().Name}: {problem.Message}");
            return false;
        }
    }

    async Task Run()
    {
        Domain taken = _requested,
            doubted = _doubted & taken,
            told = Domain.None,
            failed = Domain.None;
        _requested = Domain.None;
        _running |= taken;
        // An answer that is lost from now on makes them doubtful again.
        _doubted &= ~taken;
        long answers = Server.Answers;
        List<int> before = Bag;
        try
        {
            foreach (RewardPlace place in RewardPlace.All.Where(place => taken.HasFlag(place.Domain)))
            {
                // On a dead line, nobody waits in vain for each of them.
                bool isDead = failed != Domain.None && Server.Answers == answers;
                if (!isDead && await TryRead(place.Domain))
                    told |= place.Domain;
                else
                    failed |= place.Domain;
            }
            _unsettled = (_unsettled & ~told) | (failed & ~doubted);
            _doubted |= failed & doubted;
            if (told != Domain.None)
                ItemManager.Instance.BootFromSave(emitEvents: true);
            // After a lost answer all is read, and mostly nothing has come.
            if ((told & ~doubted & InBag) != Domain.None || Bag.Zip(before).Any(static now => now.First > now.Second))
                SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
        }
        finally
        {
            _running &= ~taken;
        }
        if ((_unsettled | _doubted) == Domain.None)
            _pauseSeconds = FirstPauseSeconds;
        else
            ReadAgainLater();
    }

    void ReadAgainLater()
    {
        if (!_isWaiting)
            ReadLater().Watch("asking for rewards again");
    }

    /// <summary>Else the player would see gems that he has spent until something else asks for them.</summary>
    async Task ReadLater()
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        long answers = Server.Answers;
        _isWaiting = true;
        try
        {
            // Once the server has answered anything else, the line is back.
            for (float waited = 0; waited < _pauseSeconds && Server.Answers == answers; waited += FirstPauseSeconds)
                await Task.Delay(TimeSpan.FromSeconds(FirstPauseSeconds), Game.Current.Clock);
        }
        finally
        {
            _isWaiting = false;
        }
        AccountScopedCacheCoordinator.ThrowIfLeft(account);
        _pauseSeconds = Math.Min(2 * _pauseSeconds, LongestPauseSeconds);
        await Request(_unsettled | _doubted);
    }
}
