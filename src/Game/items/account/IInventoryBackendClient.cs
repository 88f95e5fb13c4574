namespace OutGame.Backend;

/// <summary>Tickets, boxes and other items of the account.</summary>
public interface IInventoryBackendClient
{
    Task<InventoryResponse> GetInventoryAsync(bool forceRefresh, CancellationToken ct);
    Task<InventoryResponse> GrantItemsAsync(InventoryGrantRequest request, CancellationToken ct);
    Task<InventoryResponse> ConsumeItemsAsync(InventoryConsumeRequest request, CancellationToken ct);
}
