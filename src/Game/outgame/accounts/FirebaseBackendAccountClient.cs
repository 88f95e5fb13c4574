/*
 * Turns each question about the account into one POST to a named server function, by way of the
 * Post that BackendClient provides. Nothing is kept here between calls, so each one asks the
 * server anew. The methods hand back the task of Post as it is, so a failure or a cancellation
 * reaches whoever awaits it.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseBackendAccountClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IBackendAccountClient
{
    public Task<AccountStatusGetResponse> GetAccountStatusAsync(CancellationToken ct) =>
        Post<AccountStatusGetResponse>("accountStatusGet", null, ct);

    public Task<AccountRequestDeletionResponse> RequestDeletionAsync(CancellationToken ct) =>
        Post<AccountRequestDeletionResponse>("accountRequestDeletion", null, ct);

    public Task<AccountCancelDeletionResponse> CancelDeletionAsync(CancellationToken ct) =>
        Post<AccountCancelDeletionResponse>("accountCancelDeletion", null, ct);

    /// <summary>
    /// A null request becomes a new one with its default values, so the call still has a body.
    /// </summary>
    public Task<AccountSetCountryResponse> SetCountryAsync(AccountSetCountryRequest? request, CancellationToken ct) =>
        Post<AccountSetCountryResponse>("accountSetCountry", request ?? new(), ct);

    public Task<AccountSetAgeVerifiedResponse> SetAgeVerifiedAsync(
        AccountSetAgeVerifiedRequest? request,
        CancellationToken ct
    ) => Post<AccountSetAgeVerifiedResponse>("accountSetAgeVerified", request ?? new(), ct);

    public Task<RewardTimeZoneStatusResponse> GetRewardTimeZoneStatusAsync(CancellationToken ct) =>
        Post<RewardTimeZoneStatusResponse>("accountRewardTimeZoneGet", null, ct);

    /// <summary>
    /// Answers with the same type as the status query, so a caller can handle both answers alike.
    /// </summary>
    public Task<RewardTimeZoneStatusResponse> RequestRewardTimeZoneChangeAsync(
        RewardTimeZoneRequestChangeRequest? request,
        CancellationToken ct
    ) => Post<RewardTimeZoneStatusResponse>("accountRewardTimeZoneRequestChange", request ?? new(), ct);
}
