/*
 * Sends each mailbox request to a named server function through the inherited Post, and returns
 * the typed answer. The caller's cancellation token goes along with each request. Only claiming a
 * single letter chooses between two functions, by how the letter's id begins.
 */
namespace OutGame.Backend;

/// <summary>The player's mailbox.</summary>
public sealed class FirebaseMailBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    public static FirebaseMailBackendClient Instance => BackendClients.Mail;

    /// <summary>
    /// Replaces the client by way of BackendClients, where Instance also looks it up.
    /// </summary>
    public static void SetInstanceForTests(FirebaseMailBackendClient? client) => BackendClients.Set(client);

    public Task<MailListResponse> ListMailboxAsync(CancellationToken ct) =>
        Post<MailListResponse>("mailListMailbox", null, ct);

    /// <summary>Claims a letter. The rewards of a raid season have a function of their own.</summary>
    public Task<MailClaimResponse> ClaimMailAsync(MailClaimRequest request, CancellationToken ct) =>
        Post<MailClaimResponse>(
            request.mailId.StartsWith("border_blockade_settlement_", StringComparison.Ordinal)
                ? "borderBlockadeSettlementClaimMail"
                : "gameMailClaimMail",
            request,
            ct
        );

    /// <summary>
    /// Uses one function for the whole request; unlike ClaimMailAsync, it doesn't look at how ids
    /// begin.
    /// </summary>
    public Task<MailClaimAllResponse> ClaimAllAsync(MailClaimAllRequest request, CancellationToken ct) =>
        Post<MailClaimAllResponse>("gameMailClaimAll", request, ct);

    /// <summary>
    /// Takes no request object, so null is posted, as for the list.
    /// </summary>
    public Task<MailSyncResponse> SyncGlobalAsync(CancellationToken ct) =>
        Post<MailSyncResponse>("mailSyncGlobal", null, ct);

    public Task<MailUpdateAudienceResponse> UpdateAudienceAsync(
        MailUpdateAudienceRequest request,
        CancellationToken ct
    ) => Post<MailUpdateAudienceResponse>("mailUpdateAudience", request, ct);

    public Task<MailDeleteResponse> DeleteMailsAsync(MailDeleteRequest request, CancellationToken ct) =>
        Post<MailDeleteResponse>("mailDeleteMails", request, ct);

    public Task<MailGrantSelfResponse> GrantSelfAsync(MailGrantSelfRequest request, CancellationToken ct) =>
        Post<MailGrantSelfResponse>("mailGrantSelf", request, ct);
}
