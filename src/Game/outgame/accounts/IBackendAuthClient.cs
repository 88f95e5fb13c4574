/*
 * Separates those who need sign-in, linking, terms or the operators' profile from the way the
 * server is asked. FirebaseBackendAuthClient implements it, and keeps the profile for a while
 * between calls.
 */
namespace OutGame.Backend;

/// <summary>The account as the server knows it: who plays, what he has agreed to, and how he signs in.</summary>
public interface IBackendAuthClient
{
    Task<BootstrapUserResponse> BootstrapUserAsync(BootstrapUserRequest? request, CancellationToken ct);

    /// <summary>One answer serves for a minute.</summary>
    Task<OpsMyProfileResponse> GetMyOpsProfileAsync(CancellationToken ct);

    /// <summary>
    /// A success also drops the remembered profile in FirebaseBackendAuthClient, so a following
    /// GetMyOpsProfileAsync asks anew.
    /// </summary>
    Task<OpsSetMyReleaseChannelResponse> SetMyReleaseChannelAsync(CancellationToken ct);
    Task<AuthDeleteCurrentUserResponse> DeleteCurrentUserAsync(CancellationToken ct);
    Task<AuthLinkProviderResponse> LinkProviderAsync(AuthLinkProviderRequest? request, CancellationToken ct);
    Task<AuthUnlinkProviderResponse> UnlinkProviderAsync(AuthUnlinkProviderRequest? request, CancellationToken ct);
    Task<AuthResolveLinkConflictResponse> ResolveLinkConflictAsync(
        AuthResolveLinkConflictRequest? request,
        CancellationToken ct
    );
    Task<AuthSwapToExistingUidResponse> SwapToExistingUidAsync(
        AuthSwapToExistingUidRequest? request,
        CancellationToken ct
    );
    /// <summary>
    /// The variant that takes an ID token is declared only on FirebaseBackendAuthClient, so it
    /// can't be called through this interface.
    /// </summary>
    Task<RestorableAccountSummaryResponse> GetRestorableAccountSummaryAsync(CancellationToken ct);
    Task<AuthAcceptTermsResponse> AcceptTermsAsync(AuthAcceptTermsRequest? request, CancellationToken ct);
    Task<OpsTermsConfigResponse> GetTermsConfigAsync(CancellationToken ct);
}
