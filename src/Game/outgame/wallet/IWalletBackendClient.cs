/*
 * Lists what the game can ask of the server about the purse. Reads take only a cancellation token,
 * while changes take a request and answer with the state that follows or with a result of their
 * own. Several changes share the answer type of a read, which lets an implementation reuse their
 * answers for it.
 */
namespace OutGame.Backend;

/// <summary>The purse: currencies, stamina, keys, and what the account collects.</summary>
public interface IWalletBackendClient
{
    Task<WalletBalancesResponse> GetBalancesAsync(CancellationToken ct);
    /// <summary>
    /// The delta is signed: CurrencyPurse.Spend turns a price of 30 into -30. Both immediate and
    /// queued changes come this way, so a change that is sent again must keep its idempotencyKey.
    /// </summary>
    Task<WalletMutateCurrencyResponse> MutateCurrencyAsync(WalletMutateCurrencyRequest request, CancellationToken ct);
    Task<WalletSatietyResponse> GetSatietyAsync(CancellationToken ct);

    /// <summary>Pays for a run and opens it.</summary>
    Task<WalletSatietyResponse> SpendSatietyAsync(WalletSpendSatietyRequest request, CancellationToken ct);

    /// <summary>Pays for a run that an older release has begun, to which the server gives its id.</summary>
    Task<WalletSatietyResponse> SpendSatietyCanonicalAsync(WalletSpendSatietyRequest request, CancellationToken ct);

    /// <summary>
    /// Answers with its own type, not with the satiety as the two calls around it do.
    /// </summary>
    Task<ChocolateUseResponse> UseChocolateAsync(ChocolateUseRequest request, CancellationToken ct);
    Task<WalletSatietyResponse> AddSatietyAsync(WalletAddSatietyRequest request, CancellationToken ct);
    Task<WalletKeyResponse> GetKeysAsync(CancellationToken ct);
    Task<WalletKeyResponse> SpendKeyAsync(WalletKeyMutationRequest request, CancellationToken ct);
    Task<WalletKeyResponse> AddKeyAsync(WalletKeyMutationRequest request, CancellationToken ct);
    /// <summary>
    /// AdEntries.Use checks the day's count before this call, and puts the name of the kind of key
    /// into keyType.
    /// </summary>
    Task<WalletKeyResponse> ConsumeEventModeAdEntryAsync(WalletEventModeAdEntryRequest request, CancellationToken ct);
    /// <summary>
    /// The request may be null, so implementations must not read it unchecked.
    /// </summary>
    Task<WalletReviveAdResponse> UseReviveAdAsync(WalletReviveAdRequest? request, CancellationToken ct);
    Task<WalletPersistentStateResponse> GetPersistentStateAsync(CancellationToken ct);
    Task<WalletPersistentStateResponse> MutatePersistentCurrencyAsync(
        WalletMutatePersistentCurrencyRequest request,
        CancellationToken ct
    );
    Task<WalletConvertEquipmentFragmentsResponse> ConvertEquipmentFragmentsAsync(
        WalletConvertEquipmentFragmentsRequest request,
        CancellationToken ct
    );
    Task<WalletPersistentStateResponse> SetPermanentLevelAsync(
        WalletSetPermanentLevelRequest request,
        CancellationToken ct
    );
    Task<WalletPersistentStateResponse> AppendPendingGrantAsync(
        WalletAppendPendingGrantRequest request,
        CancellationToken ct
    );
    Task<WalletPersistentStateResponse> ConsumePendingGrantsAsync(
        WalletConsumePendingGrantsRequest request,
        CancellationToken ct
    );
    Task<WalletBuyShopItemResponse> BuyShopItemSecureAsync(WalletBuyShopItemRequest request, CancellationToken ct);
}
