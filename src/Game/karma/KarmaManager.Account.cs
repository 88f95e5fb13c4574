using OutGame.Backend;

/// <summary>What the account has collected, as the server counts it.</summary>
public partial class KarmaManager
{
    /// <summary>False without an answer.</summary>
    public static async Task<bool> TrySyncPersistentAuthorityFromFirebaseAsync(bool save)
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        ServerAnswer<WalletPersistentStateResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.GetPersistentStateAsync(CancellationToken.None)
        );
        return KarmaShopRecords.TryTake(answer.Said, asked, save);
    }

    /// <summary>
    /// Something of the account has changed, and nobody has told what: balances, things, what was collected, and
    /// heroes.
    /// </summary>
    public static Task ReconcileCollectionEconomyFromServerAsync() =>
        RewardSettlement.Reread(
            RewardSettlement.Domain.Wallet
                | RewardSettlement.Domain.Inventory
                | RewardSettlement.Domain.Persistent
                | RewardSettlement.Domain.Character
        );

    /// <summary>What waits on the server for the next run. False without an answer.</summary>
    public Task<bool> ConsumePendingGrantsAtRunStartAsync() => Account.TakeGrants();

    /// <summary>The server remembers what the first death gave. False when it hasn't heard of all.</summary>
    public Task<bool> CommitDeathTutorialPendingPermanentsAsync() => Account.TellLevels();

    public Task SyncBlessUnlocksFromServerBestEffortAsync() => KarmaAccount.ReadBlessings();

    /// <summary>Somebody else plays.</summary>
    public static void ClearAccountScopedCache()
    {
        Instance.Account.Forget();
        Instance.SessionResetPending = true;
        Instance.NotifyShopStateChanged();
    }
}
