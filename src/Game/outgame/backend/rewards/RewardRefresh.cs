using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Reads counts from the server that no answer has told, in a fixed order and never twice at the same time.
/// </summary>
sealed class RewardRefresh
{
    static readonly IReadOnlyList<Domain> _order =
    [
        Domain.Wallet,
        Domain.Keys,
        Domain.Satiety,
        Domain.Persistent,
        Domain.Character,
        Domain.Inventory,
        Domain.Stone,
    ];

    readonly MailService.RewardSyncCoalescer _runs;

    /// <summary>
    /// The domains that still have to be read, that are being read, and whose last reading has failed.
    /// </summary>
    Domain _requested,
        _running,
        _unsettled;

    public RewardRefresh() =>
        _runs = new((_, _) => Run(), static () => AccountScopedCacheCoordinator.CurrentGeneration);

    public Task Request(Domain domains)
    {
        if (domains == Domain.None)
            return Task.CompletedTask;
        _requested |= domains;
        return _runs.RequestAsync(silent: true);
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
            return await Read(domain);
        }
        catch (Exception problem)
        {
            Log.Warning($"[RewardSettlement] {domain} refresh failed: {problem.GetType().Name}: {problem.Message}");
            return false;
        }
    }

    async Task Run()
    {
        Domain taken = _requested;
        _requested = Domain.None;
        _running |= taken;
        try
        {
            foreach (Domain domain in _order)
            {
                if (!taken.HasFlag(domain))
                    continue;
                bool isSettled = await TryRead(domain);
                _unsettled = isSettled ? _unsettled & ~domain : _unsettled | domain;
            }
            Tell(taken);
        }
        finally
        {
            _running &= ~taken;
        }
    }

    static async Task<bool> Read(Domain domain)
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        switch (domain)
        {
            case Domain.Wallet:
                return await purse.Currencies.Read();
            case Domain.Keys:
                return await purse.Keys.Read();
            case Domain.Satiety:
                return await purse.Stamina.Read();
            case Domain.Persistent:
                return await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true);
            case Domain.Character:
                return await HeroAnswers.Read(forceRefresh: true);
            case Domain.Inventory:
                return await PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
            case Domain.Stone:
                await StoneManager.Instance.SyncFromServerAsync(markNewInventoryPin: false);
                return true;
            default:
                return false;
        }
    }

    static void Tell(Domain taken)
    {
        ItemManager.Instance.BootFromSave(emitEvents: true);
        if ((taken & (Domain.Persistent | Domain.Character | Domain.Inventory | Domain.Stone)) != Domain.None)
            SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
    }
}
