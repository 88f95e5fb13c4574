/*
 * Posts the calls for membership and daily star gems straight to the server, keeping no answers,
 * so each call brings the state as the server tells it then.
 */
namespace OutGame.Backend;

/// <summary>What members get each day, and the star gems that everybody does.</summary>
public sealed class FirebaseMembershipBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    /// <summary>
    /// Looked up in BackendClients on each use and not stored here, so a client that was set for
    /// tests is found by the next caller, while one held in a variable stays the old one.
    /// </summary>
    public static FirebaseMembershipBackendClient Instance => BackendClients.Membership;

    public static void SetInstanceForTests(FirebaseMembershipBackendClient? client) => BackendClients.Set(client);

    public Task<MembershipStatusResponse> GetStatusAsync(CancellationToken ct) =>
        Post<MembershipStatusResponse>("membershipGetStatus", null, ct);

    public Task<MembershipEnsureDailyMailResponse> EnsureDailyMailAsync(CancellationToken ct) =>
        Post<MembershipEnsureDailyMailResponse>("gameMembershipEnsureDailyMail", null, ct);

    public Task<MembershipDailyStarGemStatusResponse> GetDailyStarGemStatusAsync(CancellationToken ct) =>
        Post<MembershipDailyStarGemStatusResponse>("membershipGetDailyStarGemStatus", null, ct);

    public Task<MembershipClaimDailyStarGemResponse> ClaimDailyStarGemAsync(
        MembershipClaimDailyStarGemRequest request,
        CancellationToken ct
    ) => Post<MembershipClaimDailyStarGemResponse>("gameMembershipClaimDailyStarGem", request, ct);
}
