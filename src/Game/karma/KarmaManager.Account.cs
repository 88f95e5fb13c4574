using OutGame.Backend;

/// <summary>Brings what the account has collected in line with the server.</summary>
public partial class KarmaManager
{
    /// <summary>False when the server doesn't answer.</summary>
    public static async Task<bool> TrySyncPersistentAuthorityFromFirebaseAsync(bool save)
    {
        ServerAnswer<WalletPersistentStateResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.GetPersistentStateAsync(CancellationToken.None)
        );
        return KarmaShopRecords.TryTake(answer.Said, answer.Asked, save);
    }

    /// <summary>
    /// Asks the server for all that may have changed in the account: balances, things, what was collected, and
    /// heroes.
    /// </summary>
    public static Task ReconcileCollectionEconomyFromServerAsync() =>
        RewardSettlement.Reread(
            RewardSettlement.Domain.Wallet
                | RewardSettlement.Domain.Inventory
                | RewardSettlement.Domain.Persistent
                | RewardSettlement.Domain.Character
        );

    /// <summary>Takes the gifts that wait on the server for the next run. False when it doesn't answer.</summary>
    public Task<bool> ConsumePendingGrantsAtRunStartAsync() => Account.TakeGrants();

    /// <summary>Tells the server what the first death gave. False when it hasn't heard of all.</summary>
    public Task<bool> CommitDeathTutorialPendingPermanentsAsync() => Account.TellLevels();

    public Task SyncBlessUnlocksFromServerBestEffortAsync() => KarmaAccount.ReadBlessings();

    /// <summary>Call it when another account signs in.</summary>
    public static void ClearAccountScopedCache()
    {
        Instance.Account.Forget();
        Instance.SessionResetPending = true;
        Instance.NotifyShopStateChanged();
    }
}
