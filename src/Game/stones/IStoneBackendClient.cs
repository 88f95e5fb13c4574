/*
 * Lists what can be asked of the backend about stones and the mine, so that callers depend on
 * these calls and not on how they are sent. FirebaseStoneBackendClient implements it with one post
 * for each method. Reading the stones and changing them give different response types, while the
 * mine answers with its state to both.
 */
namespace OutGame.Backend;

/// <summary>The player's stones, and the hidden mine where he digs for them.</summary>
public interface IStoneBackendClient
{
    Task<StoneStateResponse> GetStateAsync(CancellationToken ct);
    /// <summary>
    /// Each change of a stone, from here to PromoteAsync, has its own request type but the same
    /// response type, so one piece of code can handle the answers.
    /// </summary>
    Task<StoneMutationResponse> EquipAsync(StoneEquipRequest request, CancellationToken ct);
    Task<StoneMutationResponse> UnequipAsync(StoneUnequipRequest request, CancellationToken ct);
    Task<StoneMutationResponse> AddAsync(StoneAddRequest request, CancellationToken ct);
    Task<StoneMutationResponse> SeedIfEmptyAsync(StoneSeedIfEmptyRequest request, CancellationToken ct);
    Task<StoneMutationResponse> DisassembleAsync(StoneDisassembleRequest request, CancellationToken ct);
    Task<StoneMutationResponse> DisassembleBatchAsync(StoneDisassembleBatchRequest request, CancellationToken ct);
    Task<StoneMutationResponse> SetProtectedAsync(StoneSetProtectedRequest request, CancellationToken ct);
    Task<StoneMutationResponse> SetOptionLocksAsync(StoneSetOptionLocksRequest request, CancellationToken ct);
    Task<StoneMutationResponse> RerollChargeAsync(StoneRerollChargeRequest request, CancellationToken ct);
    Task<StoneMutationResponse> RerollApplyAsync(StoneRerollApplyRequest request, CancellationToken ct);
    Task<StoneMutationResponse> PromoteAsync(StonePromoteRequest request, CancellationToken ct);
    /// <summary>
    /// The only call for the mine without a request. The mine's changes below answer with the same
    /// type, so a caller can take in their result just as it does this one.
    /// </summary>
    Task<HiddenMineStateResponse> HiddenMineGetStateAsync(CancellationToken ct);
    Task<HiddenMineStateResponse> HiddenMineSeedIfEmptyAsync(
        HiddenMineSeedIfEmptyRequest request,
        CancellationToken ct
    );
    Task<HiddenMineStateResponse> HiddenMineSpendPickaxeAsync(
        HiddenMineSpendPickaxeRequest request,
        CancellationToken ct
    );
    Task<HiddenMineStateResponse> HiddenMineClearFloorAsync(HiddenMineClearFloorRequest request, CancellationToken ct);
    Task<HiddenMineStateResponse> HiddenMineGrantPickaxeAsync(
        HiddenMineGrantPickaxeRequest request,
        CancellationToken ct
    );
    Task<HiddenMineStateResponse> HiddenMineAdvanceFloorAsync(
        HiddenMineAdvanceFloorRequest request,
        CancellationToken ct
    );
}
