/*
 * Sends requests about stones to the backend and turns the answers into save data. Requests that
 * change stones go through Tell, which logs refusals: mostly by way of Change, which returns the
 * new list, or BreakUp, which adds the shard counts. RerollChargeAsync uses Tell directly, because
 * it needs the list of a refused answer too, and GetStateAsync only reads. Nothing is kept here:
 * the caller has to put the returned list in place, and has to hold on to a key if it wants to
 * repeat a request.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// The account's stones at the server. Null always means that the request has failed or was refused. Only a refused
/// charge has a result, since it brings the stones as they are.
/// </summary>
public static class StoneService
{
    /// <summary>
    /// Stands in when the server refuses a promotion with an empty reason, so that the caller of
    /// PromoteAsync gets a code it can show or compare.
    /// </summary>
    const string NoReason = "ERR_PROMOTE_REJECTED";

    /// <summary>
    /// Read anew at each use and not stored, so a client that is swapped in BackendClients is used
    /// from the next request on.
    /// </summary>
    static IStoneBackendClient Client => BackendClients.Stone;
    /// <summary>
    /// Each read makes another key. To send one request twice under the same key, read it once and
    /// keep the value.
    /// </summary>
    static string NewKey => Guid.NewGuid().ToString("N");

    /// <summary>
    /// Null means that there is no answer. An answer without a list is still mapped, unlike in
    /// Change, where a missing list gives null.
    /// </summary>
    public static async Task<List<StoneSaveData>?> GetStateAsync()
    {
        ServerAnswer<StoneStateResponse> told = await BackendClient.Ask(Client.GetStateAsync(CancellationToken.None));
        return told.Said is { } answer ? MapFirebaseEntries(answer.items) : null;
    }

    /// <param name="refused">Called with the server's reason when it refuses.</param>
    public static Task<List<StoneSaveData>?> EquipAsync(
        string instanceId,
        int slotIndex,
        Action<string>? refused = null
    ) =>
        Change(
            $"Equip instanceId={instanceId} slot={slotIndex}",
            ct =>
                Client.EquipAsync(
                    new()
                    {
                        instanceId = instanceId,
                        slotIndex = slotIndex,
                        idempotencyKey = NewKey,
                    },
                    ct
                ),
            refused
        );

    /// <inheritdoc cref="EquipAsync"/>
    public static Task<List<StoneSaveData>?> UnequipAsync(string instanceId, Action<string>? refused = null) =>
        Change(
            $"Unequip instanceId={instanceId}",
            ct => Client.UnequipAsync(new() { instanceId = instanceId, idempotencyKey = NewKey }, ct),
            refused
        );

    /// <summary>
    /// The key is new for each call, so calling again after a lost answer counts as another
    /// request. StoneMessage sends its queue item's key instead, which stays the same over its
    /// retries. A refusal's reason only reaches the log here; the caller just sees null.
    /// </summary>
    public static Task<List<StoneSaveData>?> AddAsync(int itemId, int rarity, List<StoneSubOptionSave>? subOptions) =>
        Change($"Add itemId={itemId}", ct => Client.AddAsync(
                new()
                {
                    itemId = itemId,
                    rarity = rarity,
                    subOptions = StoneEntries.ToServer(subOptions),
                    idempotencyKey = NewKey,
                },
                ct
            ));

    /// <summary>
    /// The result is the list from the server's answer and not localItems, so the caller should go
    /// on with what is returned.
    /// </summary>
    public static Task<List<StoneSaveData>?> SeedIfEmptyAsync(List<StoneSaveData> localItems) =>
        Change("SeedIfEmpty", ct =>
            Client.SeedIfEmptyAsync(new() { items = StoneEntries.ToServer(localItems), idempotencyKey = NewKey }, ct)
        );

    /// <inheritdoc cref="EquipAsync"/>
    public static Task<List<StoneSaveData>?> SetProtectedAsync(
        string instanceId,
        bool isProtected,
        Action<string>? refused = null
    ) =>
        Change(
            $"SetProtected instanceId={instanceId}",
            ct =>
                Client.SetProtectedAsync(
                    new()
                    {
                        instanceId = instanceId,
                        isProtected = isProtected,
                        idempotencyKey = NewKey,
                    },
                    ct
                ),
            refused
        );

    /// <inheritdoc cref="EquipAsync"/>
    public static Task<List<StoneSaveData>?> SetOptionLocksAsync(
        string instanceId,
        bool[] optionLocks,
        Action<string>? refused = null
    ) =>
        Change(
            $"SetOptionLocks instanceId={instanceId}",
            ct =>
                Client.SetOptionLocksAsync(
                    new()
                    {
                        instanceId = instanceId,
                        optionLocks = [.. NormalizeOptionLocksArray(optionLocks)],
                        idempotencyKey = NewKey,
                    },
                    ct
                ),
            refused
        );

    /// <summary>
    /// Null covers both a refusal and a failed request; the caller can't tell them apart from the
    /// result.
    /// </summary>
    public static Task<StoneDisassembleResult?> DisassembleAsync(string instanceId) =>
        BreakUp($"Disassemble instanceId={instanceId}", ct =>
            Client.DisassembleAsync(new() { instanceId = instanceId, idempotencyKey = NewKey }, ct)
        );

    /// <summary>
    /// Takes rarities and not stone ids, so the caller learns which stones are gone only from the
    /// returned list.
    /// </summary>
    public static Task<StoneDisassembleResult?> DisassembleBatchAsync(int[] rarities) =>
        BreakUp("DisassembleBatch", ct =>
            Client.DisassembleBatchAsync(new() { rarities = [.. rarities], idempotencyKey = NewKey }, ct)
        );

    /// <param name="idempotencyKey">The same for all tries, so that the roll is paid once.</param>
    public static async Task<StoneRerollChargeResult?> RerollChargeAsync(
        string instanceId,
        int lockedCount,
        string? idempotencyKey
    )
    {
        // Tell and not Change, since Change gives null for a refusal, while StoneRerolls.Charge
        // wants the current stones even then.
        ServerAnswer<StoneMutationResponse> told = await Tell(
            $"RerollCharge instanceId={instanceId} lockedCount={lockedCount}",
            ct =>
                Client.RerollChargeAsync(
                    new()
                    {
                        instanceId = instanceId,
                        lockedCount = lockedCount,
                        idempotencyKey = KeyOr(idempotencyKey),
                    },
                    ct
                )
        );
        // Tests for a list but not for ok, so a refusal passes. No answer, or one without a list,
        // ends as null, which Charge treats as failed and not as refused.
        if (told.Said is not { items: { } items } answer)
            return null;
        // A refusal costs nothing, whatever the answer says: costCharged 30 stays 30 when ok, but
        // becomes 0 when refused. The final count is raised to at least 0 only when ok; in a
        // refusal -1 stays -1, so the caller can still see it.
        return new()
        {
            Rejected = !answer.ok,
            Error = answer.error,
            Items = MapFirebaseEntries(items),
            CostCharged = answer.ok ? Math.Max(0, answer.costCharged) : 0,
            StoneShardFinalCount = answer.ok ? Math.Max(0, answer.stoneShardFinalCount) : answer.stoneShardFinalCount,
            Idempotent = answer.ok && answer.idempotent,
            Asked = told.Asked,
        };
    }

    /// <inheritdoc cref="RerollChargeAsync"/>
    /// <param name="onRejected">Called with the server's reason when it refuses.</param>
    public static Task<List<StoneSaveData>?> RerollApplyAsync(
        string instanceId,
        bool[] lockedMask,
        List<StoneSubOptionEntryFb> subOptions,
        string idempotencyKey,
        Action<string>? onRejected
    ) =>
        Change(
            $"RerollApply instanceId={instanceId}",
            ct =>
                Client.RerollApplyAsync(
                    new()
                    {
                        instanceId = instanceId,
                        lockedMask = [.. lockedMask],
                        subOptions = subOptions,
                        idempotencyKey = KeyOr(idempotencyKey),
                    },
                    ct
                ),
            onRejected
        );

    /// <param name="onError">Called with the reason when the server refuses or can't be reached.</param>
    public static Task<List<StoneSaveData>?> PromoteAsync(
        string instanceId,
        StoneSubOptionEntryFb newSubOption,
        Action<string>? onError
    ) =>
        Change(
            $"Promote instanceId={instanceId}",
            ct =>
                Client.PromoteAsync(
                    new()
                    {
                        instanceId = instanceId,
                        newSubOption = newSubOption,
                        idempotencyKey = NewKey,
                    },
                    ct
                ),
            reason => onError?.Invoke(reason.Length > 0 ? reason : NoReason),
            onError
        );

    /// <inheritdoc cref="StoneEntries.FromServer"/>
    public static List<StoneSaveData> MapFirebaseEntries(List<StoneEntryFb>? source) => StoneEntries.FromServer(source);

    /// <inheritdoc cref="StoneEntries.LocksOf"/>
    public static bool[] NormalizeOptionLocksArray(IReadOnlyList<bool>? source) => StoneEntries.LocksOf(source);

    /// <summary>
    /// Only for a caller without a key, null or empty. Then each try has a key of its own, and the
    /// server can't recognise a second try by it.
    /// </summary>
    static string KeyOr(string? given) => string.IsNullOrEmpty(given) ? NewKey : given;

    /// <summary>
    /// Like Change, but keeps the shard counts of the answer and has no callbacks.
    /// </summary>
    static async Task<StoneDisassembleResult?> BreakUp(
        string name,
        Func<CancellationToken, Task<StoneMutationResponse>> call
    )
    {
        ServerAnswer<StoneMutationResponse> told = await Tell(name, call);
        if (told.Granted is not { items: { } items } answer)
            return null;
        // Negative counts are raised to 0, so -3 removed reads as 0. Asked travels with the final
        // count, since it belongs to the same request.
        return new()
        {
            Items = MapFirebaseEntries(items),
            GrantedShardCount = Math.Max(0, answer.grantedShardCount),
            StoneShardFinalCount = Math.Max(0, answer.stoneShardFinalCount),
            RemovedCount = Math.Max(0, answer.removedCount),
            Idempotent = answer.idempotent,
            Asked = told.Asked,
        };
    }

    /// <summary>
    /// Calls refused when the server says no and failed when the request itself went wrong, never
    /// both, and before the result is returned. Only PromoteAsync passes failed; for the other
    /// requests a lost connection shows as null alone.
    /// </summary>
    static async Task<List<StoneSaveData>?> Change(
        string name,
        Func<CancellationToken, Task<StoneMutationResponse>> call,
        Action<string>? refused = null,
        Action<string>? failed = null
    )
    {
        ServerAnswer<StoneMutationResponse> told = await Tell(name, call);
        if (told.Said is { ok: false } refusal)
            refused?.Invoke(refusal.error);
        else if (told.Problem is { } problem)
            failed?.Invoke(CodeOf(problem));
        // A granted answer without a list also gives null, and then neither callback has run.
        return told.Granted is { items: { } items } ? MapFirebaseEntries(items) : null;
    }

    /// <summary>
    /// Starts the call once and doesn't repeat it. The token is None, so a request can't be
    /// cancelled through this class; a caller that loses interest has to ignore the answer, as
    /// StoneRerolls does with isCurrent.
    /// </summary>
    static async Task<ServerAnswer<StoneMutationResponse>> Tell(
        string name,
        Func<CancellationToken, Task<StoneMutationResponse>> call
    )
    {
        ServerAnswer<StoneMutationResponse> told = await BackendClient.Ask(call(CancellationToken.None));
        // Logs refusals only. A request that went wrong is left in Problem for the caller.
        if (told.Said is { ok: false } refusal)
            Log.Warning($"[Firebase][stone] {name} rejected error={refusal.error}");
        return told;
    }

    /// <summary>
    /// Makes a short code for the failed callback. A BackendApiException with an empty Code and
    /// status 503 gives "HTTP_503"; a TimeoutException gives "TimeoutException".
    /// </summary>
    static string CodeOf(Exception problem)
    {
        if (problem is not BackendApiException refusal)
            return problem.GetType().Name;
        return string.IsNullOrEmpty(refusal.Code) ? $"HTTP_{refusal.HttpStatus}" : refusal.Code;
    }

    /// <summary>
    /// Exists only for a granted request; a refusal gives null instead.
    /// </summary>
    public sealed class StoneDisassembleResult
    {
        public required List<StoneSaveData> Items { get; init; }
        public int GrantedShardCount { get; init; }
        public int StoneShardFinalCount { get; init; }
        internal ReadTicket Asked { get; init; }

        // For others to read: the list tells what is gone.
        public int RemovedCount { get; init; }
        public bool Idempotent { get; init; }
    }

    /// <summary>
    /// Look at Rejected before CostCharged: a refusal has a cost of 0 too.
    /// </summary>
    public sealed class StoneRerollChargeResult
    {
        public bool Rejected { get; init; }
        public int CostCharged { get; init; }
        public int StoneShardFinalCount { get; init; }
        /// <summary>
        /// Filled for a refusal as well, so Charge puts it in place before it looks at Rejected.
        /// </summary>
        public required List<StoneSaveData> Items { get; init; }
        /// <summary>
        /// Charge hands it to StoneLine.KeepShards together with StoneShardFinalCount.
        /// </summary>
        internal ReadTicket Asked { get; init; }

        // For others to read: the screen only tells that it was refused.
        public bool Idempotent { get; init; }
        public string? Error { get; init; }
    }
}
