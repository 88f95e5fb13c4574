using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Asks the server about the account's equipment. Wearing and merging go through <see cref="UntoldEquipment"/>, since
/// they must not be lost; everything else is sent from here. Null always means that the request has failed or was
/// refused.
/// </summary>
public static partial class EquipmentService
{
    const int Tries = 2;

    static KnownEquipment Known => Game.Own<KnownEquipment>();
    static IEquipmentBackendClient Client => BackendClients.Equipment;

    public static async Task<List<EquipmentEntryDto>?> GetEquipmentAsync(bool forceRefresh) =>
        (await Known.Read(forceRefresh, needsLevels: false))?.Equipment;

    public static async Task<EquipmentSlotLevelsDto?> GetEquipmentSlotLevelsAsync(bool forceRefresh) =>
        (await Known.Read(forceRefresh, needsLevels: true))?.SlotLevels;

    /// <summary>Lets the server check what is worn. Null also when something has changed meanwhile.</summary>
    public static async Task<EquipmentValidationResultDto?> ValidateEquippedLoadoutAsync()
    {
        int changes = Known.Changes;
        ServerAnswer<EquipmentValidateResponse> answer = await BackendClient.Ask(
            Client.ValidateEquippedLoadoutAsync(CancellationToken.None)
        );
        if (answer.Said is not { equipment: { } equipment } said || changes != Known.Changes)
            return null;
        Known.Keep(MapFirebaseEntries(equipment));
        return new()
        {
            ok = said.ok,
            error = said.error,
            equipment = MapFirebaseEntries(equipment),
        };
    }

    public static Task<List<EquipmentEntryDto>?> SetProtectedAsync(string instanceId, bool isProtected)
    {
        var request = new EquipmentSetProtectedRequest
        {
            instanceId = instanceId,
            isProtected = isProtected,
            idempotencyKey = PurseCalls.NewKey,
        };
        return ChangeOrLook(
            () => Client.SetProtectedAsync(request, CancellationToken.None),
            pieces => pieces.Exists(piece => piece.InstanceId == instanceId && piece.IsProtected == isProtected)
        );
    }

    public static Task<List<EquipmentEntryDto>?> MergeEquipmentAsync(
        List<string>? instanceIdsToRemove,
        int newItemId,
        int currentRarity,
        string baseInstanceId
    ) =>
        Merge(
            new()
            {
                instanceIdsToRemove = instanceIdsToRemove ?? [],
                newItemId = newItemId,
                currentRarity = currentRarity,
                baseInstanceId = baseInstanceId,
                settleCostOnServer = true,
            },
            batch: null
        );

    public static Task<List<EquipmentEntryDto>?> MergeEquipmentBatchAsync(List<MergeEquipmentBatchEntryDto>? merges) =>
        merges is not { Count: > 0 }
            ? Task.FromResult<List<EquipmentEntryDto>?>([])
            : Merge(
                single: null,
                new()
                {
                    merges = merges.ConvertAll(static merge => new EquipmentMergeBatchEntry
                    {
                        instanceIdsToRemove = merge.InstanceIdsToRemove,
                        newItemId = merge.NewItemId,
                        currentRarity = merge.CurrentRarity,
                    }),
                }
            );

    /// <inheritdoc cref="EquipmentEntries.FromServer"/>
    public static List<EquipmentEntryDto> MapFirebaseEntries(List<EquipmentEntryFb>? source) =>
        EquipmentEntries.FromServer(source);

    /// <summary>Takes over a list that came with another answer.</summary>
    public static List<EquipmentEntryDto>? ApplyAuthoritativeSnapshot(EquipmentStateResponse? state)
    {
        if (state?.items is null)
            return null;
        Confirm(state.items);
        return MapFirebaseEntries(state.items);
    }

    /// <param name="applyToManager">Whether the answer changes the bag, too. A refusal always does.</param>
    public static void ApplyRecoveredMutationResponse(
        ItemMutationJournal.Scope scope,
        EquipmentMutationResponse? response,
        bool applyToManager
    )
    {
        if (!scope.IsCurrent || response?.items is null)
            return;
        if (response.hasPhantasmStoneBalance)
            UserCurrencyManager.Instance.ApplyBalancesSnapshotFromServer(
                new() { ["PhantasmStone"] = response.phantasmStone }
            );
        Confirm(response.items);
        if (applyToManager || !response.ok)
            EquipmentManager.Instance.ApplyRecoveredEquipmentState(scope, MapFirebaseEntries(response.items));
    }

    /// <inheritdoc cref="KnownEquipment.Invalidate"/>
    public static void InvalidateEquipmentStateReads() => Known.Invalidate();

    /// <summary>Called when the server has confirmed a change. Lists that are still being read are older.</summary>
    public static void NoteChange()
    {
        RewardSettlement.MarkExact(RewardSettlement.EquipmentBarrierKey);
        InvalidateEquipmentStateReads();
    }

    public static void ClearAccountScopedCache()
    {
        Known.Forget();
        Game.Own<Order>().Turns = new();
        EquipmentMutationRecovery.ClearSessionCache();
    }

    /// <inheritdoc cref="RequestTurns.Take"/>
    internal static Task<T> InTurn<T>(Func<Task<T>> change) => Game.Own<Order>().Turns.Take(change);

    static async Task<List<EquipmentEntryDto>?> Merge(
        EquipmentMergeRequest? single,
        EquipmentMergeBatchRequest? batch
    ) => UntoldEquipment.Now is { } untold ? Listed(await untold.Merge(single, batch)) : null;

    /// <summary>Makes a change. If its answer is lost, the server's list of pieces shows whether it was made.</summary>
    static async Task<List<EquipmentEntryDto>?> ChangeOrLook(
        Func<Task<EquipmentMutationResponse>> send,
        Predicate<List<EquipmentEntryDto>> isDone
    )
    {
        Reply reply = await Change(send);
        if (!reply.IsSilent)
            return reply.Pieces;
        List<EquipmentEntryDto>? now = await GetEquipmentAsync(forceRefresh: true);
        return now is not null && isDone(now) ? now : null;
    }

    /// <param name="send">Sends the same request each time, so that it counts once.</param>
    static Task<Reply> Change(Func<Task<EquipmentMutationResponse>> send) =>
        InTurn(async () =>
        {
            for (int tried = 0; tried < Tries; tried++)
            {
                InvalidateEquipmentStateReads();
                ServerAnswer<EquipmentMutationResponse> answer = await BackendClient.Ask(send());
                if (answer.IsForGood || answer.Said is { ok: false } or { items: null })
                    return default;
                if (answer.Granted is not { items: { } pieces })
                    continue;
                Confirm(pieces);
                return new Reply(MapFirebaseEntries(pieces), IsSilent: false);
            }
            return new Reply(Pieces: null, IsSilent: true);
        });

    static void Confirm(List<EquipmentEntryFb> pieces)
    {
        NoteChange();
        Known.Keep(MapFirebaseEntries(pieces));
    }

    static List<EquipmentEntryDto>? Listed(EquipmentMutationResponse? answer) =>
        answer is { ok: true, items: { } items } ? MapFirebaseEntries(items) : null;

    [return: NotNullIfNotNull(nameof(told))]
    internal static EquipmentSlotLevelsDto? Levels(EquipmentSlotLevelsFb? told) =>
        told is null
            ? null
            : new()
            {
                Earring = told.Earring,
                Necklace = told.Necklace,
                Ring = told.Ring,
                Bracelet = told.Bracelet,
            };

    /// <param name="IsSilent">The server hasn't answered, so it isn't known whether the change was made.</param>
    readonly record struct Reply(List<EquipmentEntryDto>? Pieces, bool IsSilent);

    /// <summary>Changes are sent one after the other.</summary>
    sealed class Order
    {
        public RequestTurns Turns { get; set; } = new();
    }
}
