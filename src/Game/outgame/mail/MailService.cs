using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;

/// <summary>The player's mailbox, and the gifts in its letters.</summary>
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

    /// <summary>The letters, the newest first. Each caller gets its own copies.</summary>
    /// <exception cref="BackendCallException">The server can't be reached, and no letters are known.</exception>
    /// <exception cref="BackendApiException">The server has refused, and no letters are known.</exception>
    public static async Task<List<MailItem>> GetInboxAsync(bool forceRefresh) =>
        [.. (await Inbox.Read(forceRefresh)).Select(static mail => mail.Copy())];

    /// <summary>Called when letters have come, gone or changed, so that they must be read again.</summary>
    public static void InvalidateInboxCachePublic()
    {
        InvalidateInboxCache();
        Sync.Invalidate();
    }

    /// <summary>Called when an answer says that the server has put letters into the mailbox.</summary>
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

    /// <summary>Lets the server put new letters that go to all players into this mailbox.</summary>
    /// <returns>How many have come. Also 0 if that was done a moment ago, or could not be done.</returns>
    public static Task<int> SyncGlobalMailsAsync(bool forceRefresh) => Sync.Run(forceRefresh);

    /// <summary>
    /// Reads all counts that rewards may have changed. The task also ends if the server doesn't answer.
    /// </summary>
    public static Task SyncServerSideRewardsAsync(bool silentBalances) => ServerRewardSync.RequestAsync(silentBalances);

    /// <summary>Drops all known letters, also those in <see cref="PreloadSessionCache"/>.</summary>
    static void InvalidateInboxCache()
    {
        Inbox.Forget();
        PreloadSessionCache.Instance.ConsumeMailInbox();
    }

    /// <param name="accountGeneration">Not needed: once another account plays, these calls are cancelled.</param>
    static async Task SyncServerSideRewardsCoreAsync(bool silentBalances, int accountGeneration)
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        await purse.Currencies.Read(showLoading: !silentBalances);
        await purse.Keys.Read();
        await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true);
        // Fragments of heroes lie in the inventory too.
        await PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
        ItemManager.Instance.BootFromSave(emitEvents: true);
        SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
    }
}
