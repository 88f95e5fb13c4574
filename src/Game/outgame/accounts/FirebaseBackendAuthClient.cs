/*
 * Sends the questions about sign-in, linked logins, terms and the operators' profile to named
 * server functions. Most go straight through the inherited Post. The profile is read through a
 * cache, which is emptied after calls here that can change what it says. The summary of a
 * restorable account takes a path of its own: its raw answer goes to ReadSummary, which either
 * returns complete data or throws.
 */
using Engine;

namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseBackendAuthClient(FirebaseHttpClient? http = null) : BackendClient(http), IBackendAuthClient
{
    /// <summary>
    /// Shared by both summary requests and by the errors of ReadSummary, so that an error names the
    /// function that was really called.
    /// </summary>
    const string EndpointRestorableSummary = "authGetRestorableAccountSummary";

    /// <summary>
    /// Belongs to this one client, so invalidating it empties no cache of another instance.
    /// </summary>
    readonly ReadCache<OpsMyProfileResponse> _opsProfileCache = new(TimeSpan.FromSeconds(60));

    public Task<BootstrapUserResponse> BootstrapUserAsync(BootstrapUserRequest? request, CancellationToken ct) =>
        Post<BootstrapUserResponse>("gameAuthBootstrapUser", request ?? new(), ct);

    /// <summary>
    /// Without a forced refresh, a profile fetched at second 0 still serves at second 40, and at
    /// second 70 the server is asked again.
    /// </summary>
    public Task<OpsMyProfileResponse> GetMyOpsProfileAsync(CancellationToken ct) =>
        Read(_opsProfileCache, "opsGetMyProfile", forceRefresh: false, ct);

    public async Task<OpsSetMyReleaseChannelResponse> SetMyReleaseChannelAsync(CancellationToken ct)
    {
        OpsSetMyReleaseChannelResponse answer = await Post<OpsSetMyReleaseChannelResponse>(
            "opsSetMyReleaseChannel",
            null,
            ct
        );
        // Reached only after the server has answered. If Post throws, the cached profile stays;
        // without this line the old channel could be returned for up to a minute.
        InvalidateOpsProfileCache();
        return answer;
    }

    public Task<AuthDeleteCurrentUserResponse> DeleteCurrentUserAsync(CancellationToken ct) =>
        Post<AuthDeleteCurrentUserResponse>("authDeleteCurrentUser", null, ct);

    public Task<AuthLinkProviderResponse> LinkProviderAsync(AuthLinkProviderRequest? request, CancellationToken ct) =>
        Post<AuthLinkProviderResponse>("authLinkProvider", request ?? new(), ct);

    public Task<AuthUnlinkProviderResponse> UnlinkProviderAsync(
        AuthUnlinkProviderRequest? request,
        CancellationToken ct
    ) => Post<AuthUnlinkProviderResponse>("authUnlinkProvider", request ?? new(), ct);

    public Task<AuthResolveLinkConflictResponse> ResolveLinkConflictAsync(
        AuthResolveLinkConflictRequest? request,
        CancellationToken ct
    ) => Post<AuthResolveLinkConflictResponse>("authResolveLinkConflict", request ?? new(), ct);

    public Task<AuthSwapToExistingUidResponse> SwapToExistingUidAsync(
        AuthSwapToExistingUidRequest? request,
        CancellationToken ct
    ) => Post<AuthSwapToExistingUidResponse>("authSwapToExistingUid", request ?? new(), ct);

    /// <summary>
    /// Takes the raw text instead of using Post, because ReadSummary checks the envelope itself and
    /// quotes the text in its errors.
    /// </summary>
    public async Task<RestorableAccountSummaryResponse> GetRestorableAccountSummaryAsync(CancellationToken ct) =>
        ReadSummary(await Http.PostRawAsync<object>(EndpointRestorableSummary, null, ct));

    /// <summary>
    /// Looks at an account that isn't signed in here yet, so that the player knows what he would get before he leaves
    /// his own.
    /// </summary>
    public async Task<RestorableAccountSummaryResponse> GetRestorableAccountSummaryWithIdTokenAsync(
        string firebaseIdToken,
        CancellationToken ct
    ) =>
        ReadSummary(
            await Http.PostRawWithExplicitIdTokenAsync<object>(EndpointRestorableSummary, null, firebaseIdToken, ct)
        );

    public async Task<AuthAcceptTermsResponse> AcceptTermsAsync(AuthAcceptTermsRequest? request, CancellationToken ct)
    {
        AuthAcceptTermsResponse answer = await Post<AuthAcceptTermsResponse>("authAcceptTerms", request ?? new(), ct);
        // The next profile query asks the server again after the terms are accepted; a failed call
        // leaves the cache alone.
        InvalidateOpsProfileCache();
        return answer;
    }

    public Task<OpsTermsConfigResponse> GetTermsConfigAsync(CancellationToken ct) =>
        Post<OpsTermsConfigResponse>("opsGetTermsConfig", null, ct);

    public void InvalidateOpsProfileCache() => _opsProfileCache.Invalidate();

    /// <summary>The player may leave his account because of this answer, so a missing part is an error.</summary>
    static RestorableAccountSummaryResponse ReadSummary(string raw)
    {
        // Cut before parsing, so that each Unusable error can quote it. An answer of 500
        // characters gives its first 160, one of 20 gives all 20, and line breaks become spaces to
        // keep the message on one line.
        string start = raw[..Math.Min(raw.Length, 160)].Replace('\n', ' ').Replace('\r', ' ');
        BackendEnvelope<RestorableAccountSummaryResponse>? envelope;
        try
        {
            envelope = Game.Own<WireJson>().Read<BackendEnvelope<RestorableAccountSummaryResponse>>(raw);
        }
        catch (FormatException problem)
        {
            // Only a FormatException is wrapped here, and it stays attached as the inner
            // exception.
            throw Unusable($"envelope parse failed: {problem.Message}", problem);
        }
        // A text can parse without error and still give nothing, as the JSON word null does.
        if (envelope is null)
            throw Unusable("envelope null");
        // Here the server itself has refused, so its code and message go into a
        // BackendApiException, apart from the BackendCallException for unusable answers.
        if (!envelope.ok)
            throw new BackendApiException(
                EndpointRestorableSummary,
                0,
                envelope.error?.code ?? "UNKNOWN",
                envelope.error?.message ?? "no error message",
                raw,
                null
            );
        // An envelope that says ok but has no data still throws, so callers never get null.
        return envelope.data ?? throw Unusable("data null");

        BackendCallException Unusable(string why, Exception? inner = null) =>
            new(EndpointRestorableSummary, 0, $"restorable summary {why}; rawPrefix={start}", inner);
    }
}
