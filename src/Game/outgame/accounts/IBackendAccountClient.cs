/*
 * Lets callers ask about and change the state of an account without knowing how the server is
 * reached. Each call is a task that takes a cancellation token, and FirebaseBackendAccountClient
 * implements them as POST requests.
 */
namespace OutGame.Backend;

/// <summary>Asks whether the account may play, registers its country and time zone, and deletes it.</summary>
public interface IBackendAccountClient
{
    Task<AccountStatusGetResponse> GetAccountStatusAsync(CancellationToken ct);
    Task<AccountRequestDeletionResponse> RequestDeletionAsync(CancellationToken ct);
    Task<AccountCancelDeletionResponse> CancelDeletionAsync(CancellationToken ct);
    Task<AccountSetCountryResponse> SetCountryAsync(AccountSetCountryRequest? request, CancellationToken ct);
    /// <summary>
    /// The request may be null; FirebaseBackendAccountClient then sends one with default values.
    /// </summary>
    Task<AccountSetAgeVerifiedResponse> SetAgeVerifiedAsync(
        AccountSetAgeVerifiedRequest? request,
        CancellationToken ct
    );
    Task<RewardTimeZoneStatusResponse> GetRewardTimeZoneStatusAsync(CancellationToken ct);
    Task<RewardTimeZoneStatusResponse> RequestRewardTimeZoneChangeAsync(
        RewardTimeZoneRequestChangeRequest? request,
        CancellationToken ct
    );
}
