using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;

/// <summary>The player's mailbox, and what its rewards change.</summary>
public static partial class MailService
{
    static MailInbox Inbox => Game.Own<MailInbox>();
    static MailSync Sync => Game.Own<MailSync>();
    static RewardSyncCoalescer ServerRewardSync =>
        Game.Own(static () =>
            new RewardSyncCoalescer(SyncServerSideRewardsCoreAsync, static () =>
                AccountScopedCacheCoordinator.CurrentGeneration
            )
        );

    /// <summary>The newest letter first. Each caller gets copies of his own.</summary>
    /// <exception cref="BackendCallException">
    /// The server is away, and no letters are known from before; so with a <see cref="BackendApiException"/>.
    /// </exception>
    public static async Task<List<MailItem>> GetInboxAsync(bool forceRefresh) =>
        [.. (await Inbox.Read(forceRefresh)).Select(static mail => mail.Copy())];

    /// <summary>A letter has come or gone.</summary>
    public static void InvalidateInboxCachePublic()
    {
        InvalidateInboxCache();
        Sync.Invalidate();
    }

    /// <summary>The server has put letters into the mailbox, or has said that it did.</summary>
    public static void OnMailWriteSignal(IReadOnlyCollection<string>? addedMailIds, bool? mailboxChanged)
    {
        if (addedMailIds is { Count: > 0 } || mailboxChanged == true)
            InvalidateInboxCachePublic();
    }

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache()
    {
        InvalidateInboxCachePublic();
        FixedCanvasManager.InstanceOrNone?.SetPostRedDotVisible(false);
        Game.Own<MailClaims>().Forget();
    }

    /// <summary>Copies letters to everybody into the mailbox.</summary>
    /// <returns>How many have come. 0 too when it was done a moment ago, or could not be done.</returns>
    public static Task<int> SyncGlobalMailsAsync(bool forceRefresh) => Sync.Run(forceRefresh);

    /// <summary>
    /// The server has given something, and tells what there is now. Ends when it was asked, also without an answer.
    /// </summary>
    public static Task SyncServerSideRewardsAsync(bool silentBalances) => ServerRewardSync.RequestAsync(silentBalances);

    /// <summary>The letters that the title has read are dropped, too.</summary>
    static void InvalidateInboxCache()
    {
        Inbox.Forget();
        PreloadSessionCache.Instance.ConsumeMailInbox();
    }

    static async Task SyncServerSideRewardsCoreAsync(bool silentBalances, int accountGeneration)
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        await purse.SyncBalancesAsync(silentBalances);
        await purse.RefreshKeysFromCloudAsync(showLoading: false);
        await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true);
        // Fragments of heroes lie in the inventory too.
        await PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
        ItemManager.Instance.BootFromSave(emitEvents: true);
        SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
    }
}
