/*
 * Sends each store request through the inherited Post to the server function named in the call,
 * and hands back its typed answer; the class adds no state or error handling, so failures of Post
 * reach the caller.
 */
namespace OutGame.Backend;

/// <summary>The book of our own store.</summary>
public sealed class StoreBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    public Task<StoreGetProductsResponse> GetProductsAsync(StoreGetProductsRequest request, CancellationToken ct) =>
        Post<StoreGetProductsResponse>("storeGetProducts", request, ct);

    /// <summary>
    /// Passes null as the request, since this call takes no arguments.
    /// </summary>
    public Task<StoreGetOrdersResponse> GetOrdersAsync(CancellationToken ct) =>
        Post<StoreGetOrdersResponse>("storeGetOrders", null, ct);

    public Task<StorePayResponse> PayAsync(StorePayRequest request, CancellationToken ct) =>
        Post<StorePayResponse>("storePay", request, ct);

    public Task<StoreConfirmResponse> ConfirmAsync(StoreConfirmRequest request, CancellationToken ct) =>
        Post<StoreConfirmResponse>("storeConfirm", request, ct);
}
