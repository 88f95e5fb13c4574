/*
 * Lists the equipment calls that the game can make to its server, so that callers such as
 * KnownEquipment and UntoldEquipment depend on the requests and answers, not on how they are sent.
 */
namespace OutGame.Backend;

/// <summary>The equipment of the account.</summary>
public interface IEquipmentBackendClient
{
    /// <summary>
    /// KnownEquipment drops the answer if its items are null or a newer read or change has begun
    /// meanwhile.
    /// </summary>
    Task<EquipmentStateResponse> GetStateAsync(CancellationToken ct);
    Task<EquipmentUpgradeResponse> UpgradeAsync(EquipmentUpgradeRequest request, CancellationToken ct);
    Task<EquipmentSetSlotLevelResponse> SetSlotLevelAsync(EquipmentSetSlotLevelRequest request, CancellationToken ct);
    Task<EquipmentMutationResponse> AddAsync(EquipmentAddRequest request, CancellationToken ct);
    Task<EquipmentMutationResponse> AddBatchAsync(EquipmentAddBatchRequest request, CancellationToken ct);
    Task<EquipmentMutationResponse> DeleteAsync(EquipmentDeleteRequest request, CancellationToken ct);
    /// <summary>
    /// A repeated try must carry the idempotencyKey of the first, as UntoldEquipment does by
    /// storing the request before sending it.
    /// </summary>
    Task<EquipmentMutationResponse> MergeAsync(EquipmentMergeRequest request, CancellationToken ct);
    Task<EquipmentMutationResponse> MergeBatchAsync(EquipmentMergeBatchRequest request, CancellationToken ct);
    Task<EquipmentMutationResponse> EquipAsync(EquipmentEquipRequest request, CancellationToken ct);
    Task<EquipmentMutationResponse> UnequipAsync(EquipmentUnequipRequest request, CancellationToken ct);
    Task<EquipmentMutationResponse> SetProtectedAsync(EquipmentSetProtectedRequest request, CancellationToken ct);
    Task<EquipmentValidateResponse> ValidateEquippedLoadoutAsync(CancellationToken ct);
    Task<EquipmentMutationResponse> ResetAsync(EquipmentResetRequest request, CancellationToken ct);
}
