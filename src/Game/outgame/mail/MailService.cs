using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The player's mailbox, and what its rewards change.</summary>
public static partial class MailService
{
    static readonly TimeSpan _freshFor = TimeSpan.FromSeconds(60);

    static ReadCache<MailListResponse> Inbox => Game.Own(static () => new ReadCache<MailListResponse>(_freshFor, static answer => answer.ok));
    static RewardSyncCoalescer ServerRewardSync => Game.Own(static () => new RewardSyncCoalescer(SyncServerSideRewardsCoreAsync, static () => AccountScopedCacheCoordinator.CurrentGeneration));

    /// <summary>Whoever asks at the same time shares one answer, and it serves for a minute.</summary>
    public static async Task<List<MailboxBackendEntry>> GetInboxAsync(bool forceRefresh) =>
        (await Inbox.GetAsync(static () => FirebaseMailBackendClient.Instance.ListMailboxAsync(CancellationToken.None), forceRefresh, CancellationToken.None)).entries;

    /// <summary>A mail has come or gone.</summary>
    public static void InvalidateInboxCachePublic() => Inbox.Invalidate();

    /// <summary>Another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Inbox.Invalidate();

    /// <summary>The server has given something, and tells what there is now. Ends when it was asked, also without an answer.</summary>
    public static Task SyncServerSideRewardsAsync(bool silentBalances) => ServerRewardSync.RequestAsync(silentBalances);

    static async Task SyncServerSideRewardsCoreAsync(bool silentBalances, int accountGeneration)
    {
        UserCurrencyManager? purse = UserCurrencyManager.InstanceOrNone;
        if (purse is not null && IsSameAccount()) await purse.SyncBalancesAsync(silentBalances);
        if (purse is not null && IsSameAccount()) await purse.RefreshKeysFromCloudAsync(showLoading: false);
        if (IsSameAccount()) await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true);
        // Fragments of heroes lie there too.
        if (IsSameAccount() && PersistentItemManager.InstanceOrNone is { } items) await items.SyncInventoryAsync(forceRefresh: true);
        if (!IsSameAccount()) return;
        ItemManager.InstanceOrNone?.BootFromSave(emitEvents: true);
        SaveLoadDataManager.Instance?.MarkPendingCollectionInventoryPin();

        bool IsSameAccount() => accountGeneration == AccountScopedCacheCoordinator.CurrentGeneration;
    }
}
