/*
 * Turns each equipment operation into one Post call that pairs a server function's name with its
 * request and answer type. The calls that change pieces go through Change, since they share one
 * answer type, while reading, upgrading, slot levels and validation have their own. Nothing is
 * kept or retried here, so callers such as UntoldEquipment hold the request and send it again.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseEquipmentBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IEquipmentBackendClient
{
    /// <summary>
    /// Passes null since there is no request object to send.
    /// </summary>
    public Task<EquipmentStateResponse> GetStateAsync(CancellationToken ct) =>
        Post<EquipmentStateResponse>("equipmentGetState", null, ct);

    public Task<EquipmentUpgradeResponse> UpgradeAsync(EquipmentUpgradeRequest request, CancellationToken ct) =>
        Post<EquipmentUpgradeResponse>("equipmentUpgrade", request, ct);

    public Task<EquipmentSetSlotLevelResponse> SetSlotLevelAsync(
        EquipmentSetSlotLevelRequest request,
        CancellationToken ct
    ) => Post<EquipmentSetSlotLevelResponse>("equipmentSetSlotLevel", request, ct);

    public Task<EquipmentMutationResponse> AddAsync(EquipmentAddRequest request, CancellationToken ct) =>
        Change("equipmentAdd", request, ct);

    public Task<EquipmentMutationResponse> AddBatchAsync(EquipmentAddBatchRequest request, CancellationToken ct) =>
        Change("equipmentAddBatch", request, ct);

    public Task<EquipmentMutationResponse> DeleteAsync(EquipmentDeleteRequest request, CancellationToken ct) =>
        Change("equipmentDelete", request, ct);

    public Task<EquipmentMutationResponse> MergeAsync(EquipmentMergeRequest request, CancellationToken ct) =>
        Change("equipmentMerge", request, ct);

    public Task<EquipmentMutationResponse> MergeBatchAsync(EquipmentMergeBatchRequest request, CancellationToken ct) =>
        Change("equipmentMergeBatch", request, ct);

    /// <summary>
    /// UntoldEquipment passes an empty slot when the player's change named none.
    /// </summary>
    public Task<EquipmentMutationResponse> EquipAsync(EquipmentEquipRequest request, CancellationToken ct) =>
        Change("equipmentEquip", request, ct);

    public Task<EquipmentMutationResponse> UnequipAsync(EquipmentUnequipRequest request, CancellationToken ct) =>
        Change("equipmentUnequip", request, ct);

    public Task<EquipmentMutationResponse> SetProtectedAsync(
        EquipmentSetProtectedRequest request,
        CancellationToken ct
    ) => Change("equipmentSetProtected", request, ct);

    public Task<EquipmentValidateResponse> ValidateEquippedLoadoutAsync(CancellationToken ct) =>
        Post<EquipmentValidateResponse>("equipmentValidateEquippedLoadout", null, ct);

    public Task<EquipmentMutationResponse> ResetAsync(EquipmentResetRequest request, CancellationToken ct) =>
        Change("equipmentReset", request, ct);

    /// <summary>
    /// Fixes the answer type in one place. The request is a plain object, so the compiler can't
    /// notice a function name paired with the wrong request; check both when adding a call.
    /// </summary>
    Task<EquipmentMutationResponse> Change(string function, object request, CancellationToken ct) =>
        Post<EquipmentMutationResponse>(function, request, ct);
}
