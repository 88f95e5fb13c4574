using OutGame.Backend;

/// <summary>What the account has collected, as the server counts it.</summary>
public partial class KarmaManager
{
    public static BackendCompatibilityDtos.PersistentAuthorityStateDto MapFirebasePersistentState(WalletPersistentStateResponse response) => KarmaShopRecords.From(response);

    /// <summary>False without an answer.</summary>
    public static async Task<bool> TrySyncPersistentAuthorityFromFirebaseAsync(bool save)
    {
        if (await PurseCalls.Ask("GetPersistentState", () => BackendClients.Wallet.GetPersistentStateAsync(CancellationToken.None), showLoading: false) is not { ok: true } answer) return false;
        SaveLoadDataManager.Instance?.ApplyPersistentAuthoritySnapshot(KarmaShopRecords.From(answer), save);
        return true;
    }
}
