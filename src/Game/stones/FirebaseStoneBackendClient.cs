/*
 * Turns each stone or hidden mine request into one Post to a backend function that is chosen by
 * name, and hands back the task of that Post as it is. It keeps no state, checks nothing in the
 * requests and doesn't put calls in order, so callers that need one change finished before the
 * next must wait for it themselves. The function name is "stone" followed by the method's name
 * without Async, also for the mine. The type argument decides what the answer is read as, and has
 * to fit the function that is named beside it.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseStoneBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IStoneBackendClient
{
    /// <summary>
    /// Null because there is nothing to send: the call takes no request, only the token to cancel
    /// it.
    /// </summary>
    public Task<StoneStateResponse> GetStateAsync(CancellationToken ct) =>
        Post<StoneStateResponse>("stoneGetState", null, ct);

    /// <summary>
    /// The name is plain text, so renaming the method doesn't change it, and a misspelt one still
    /// compiles and fails only when it is called.
    /// </summary>
    public Task<StoneMutationResponse> EquipAsync(StoneEquipRequest request, CancellationToken ct) =>
        Post<StoneMutationResponse>("stoneEquip", request, ct);

    public Task<StoneMutationResponse> UnequipAsync(StoneUnequipRequest request, CancellationToken ct) =>
        Post<StoneMutationResponse>("stoneUnequip", request, ct);

    public Task<StoneMutationResponse> AddAsync(StoneAddRequest request, CancellationToken ct) =>
        Post<StoneMutationResponse>("stoneAdd", request, ct);

    /// <summary>
    /// Whether the account is empty isn't looked at here: the request goes out in any case.
    /// </summary>
    public Task<StoneMutationResponse> SeedIfEmptyAsync(StoneSeedIfEmptyRequest request, CancellationToken ct) =>
        Post<StoneMutationResponse>("stoneSeedIfEmpty", request, ct);

    /// <summary>
    /// Breaks up what a single request names. StoneBreaking reads the server's list again when it
    /// gets no result, since the stone may be gone although the answer was lost.
    /// </summary>
    public Task<StoneMutationResponse> DisassembleAsync(StoneDisassembleRequest request, CancellationToken ct) =>
        Post<StoneMutationResponse>("stoneDisassemble", request, ct);

    /// <summary>
    /// A function of its own, not a loop over the single one, so many stones cost one call and give
    /// one answer.
    /// </summary>
    public Task<StoneMutationResponse> DisassembleBatchAsync(
        StoneDisassembleBatchRequest request,
        CancellationToken ct
    ) => Post<StoneMutationResponse>("stoneDisassembleBatch", request, ct);

    public Task<StoneMutationResponse> SetProtectedAsync(StoneSetProtectedRequest request, CancellationToken ct) =>
        Post<StoneMutationResponse>("stoneSetProtected", request, ct);

    public Task<StoneMutationResponse> SetOptionLocksAsync(StoneSetOptionLocksRequest request, CancellationToken ct) =>
        Post<StoneMutationResponse>("stoneSetOptionLocks", request, ct);

    /// <summary>
    /// Charging and applying are two calls, and neither makes the other. A caller that stops in
    /// between has sent only the charge.
    /// </summary>
    public Task<StoneMutationResponse> RerollChargeAsync(StoneRerollChargeRequest request, CancellationToken ct) =>
        Post<StoneMutationResponse>("stoneRerollCharge", request, ct);

    public Task<StoneMutationResponse> RerollApplyAsync(StoneRerollApplyRequest request, CancellationToken ct) =>
        Post<StoneMutationResponse>("stoneRerollApply", request, ct);

    public Task<StoneMutationResponse> PromoteAsync(StonePromoteRequest request, CancellationToken ct) =>
        Post<StoneMutationResponse>("stonePromote", request, ct);

    /// <summary>
    /// The mine's functions carry the stone prefix too: HiddenMineGetStateAsync calls
    /// stoneHiddenMineGetState.
    /// </summary>
    public Task<HiddenMineStateResponse> HiddenMineGetStateAsync(CancellationToken ct) =>
        Post<HiddenMineStateResponse>("stoneHiddenMineGetState", null, ct);

    public Task<HiddenMineStateResponse> HiddenMineSeedIfEmptyAsync(
        HiddenMineSeedIfEmptyRequest request,
        CancellationToken ct
    ) => Post<HiddenMineStateResponse>("stoneHiddenMineSeedIfEmpty", request, ct);

    public Task<HiddenMineStateResponse> HiddenMineSpendPickaxeAsync(
        HiddenMineSpendPickaxeRequest request,
        CancellationToken ct
    ) => Post<HiddenMineStateResponse>("stoneHiddenMineSpendPickaxe", request, ct);

    public Task<HiddenMineStateResponse> HiddenMineClearFloorAsync(
        HiddenMineClearFloorRequest request,
        CancellationToken ct
    ) => Post<HiddenMineStateResponse>("stoneHiddenMineClearFloor", request, ct);

    public Task<HiddenMineStateResponse> HiddenMineGrantPickaxeAsync(
        HiddenMineGrantPickaxeRequest request,
        CancellationToken ct
    ) => Post<HiddenMineStateResponse>("stoneHiddenMineGrantPickaxe", request, ct);

    /// <summary>
    /// Separate from clearing a floor: neither method calls the other, so a caller that wants both
    /// has to send both.
    /// </summary>
    public Task<HiddenMineStateResponse> HiddenMineAdvanceFloorAsync(
        HiddenMineAdvanceFloorRequest request,
        CancellationToken ct
    ) => Post<HiddenMineStateResponse>("stoneHiddenMineAdvanceFloor", request, ct);
}
