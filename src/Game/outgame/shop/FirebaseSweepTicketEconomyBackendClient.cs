/*
 * Reads the daily state of the tickets and posts the two calls that change it, claiming and
 * buying, which both give the same type of answer.
 */
namespace OutGame.Backend;

/// <summary>Acceleration tickets, which clear a stage without playing it.</summary>
public sealed class FirebaseSweepTicketEconomyBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    public static FirebaseSweepTicketEconomyBackendClient Instance => BackendClients.SweepTicket;

    public Task<SweepTicketDailyEconomyStatusResponse> GetStatusAsync(CancellationToken ct) =>
        Post<SweepTicketDailyEconomyStatusResponse>("gameSweepTicketGetDailyEconomyStatus", null, ct);

    /// <summary>
    /// The key comes from the caller and is sent unchanged. A repeat of the same claim needs the
    /// same key, or the server can't tell it from a new one.
    /// </summary>
    public Task<SweepTicketEconomyMutationResponse> ClaimPackageDailySupplyAsync(
        string idempotencyKey,
        CancellationToken ct
    ) =>
        Post<SweepTicketEconomyMutationResponse>(
            "gameSweepTicketClaimPackageDailySupply",
            new SweepTicketIdempotentRequest { idempotencyKey = idempotencyKey },
            ct
        );

    /// <summary>
    /// Here too a repeat needs its first key, along with the same quantity.
    /// </summary>
    public Task<SweepTicketEconomyMutationResponse> PurchaseDailyAsync(
        string idempotencyKey,
        int quantity,
        CancellationToken ct
    ) =>
        Post<SweepTicketEconomyMutationResponse>(
            "gameSweepTicketPurchaseDaily",
            new SweepTicketPurchaseRequest { idempotencyKey = idempotencyKey, quantity = quantity },
            ct
        );
}
