using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Asks the server about the account's equipment. All changes leave by <see cref="Send"/>. Wearing and merging come
/// there through <see cref="UntoldEquipment"/>, since they must not be lost. Null always means that the request has
/// failed or was refused.
/// </summary>
public static partial class EquipmentService
{
    /// <summary>What the server answers when the piece can't be changed as it is now.</summary>
    internal const string NotNow = "FAILED_PRECONDITION";

    const int Tries = 2;

    static ReadCache<EquipmentStateResponse> Known => Game.Own<Session>().Known;
    static IEquipmentBackendClient Client => BackendClients.Equipment;

    public static async Task<List<EquipmentEntryDto>?> GetEquipmentAsync(bool forceRefresh) =>
        await Read(forceRefresh) is { items: { } pieces } ? MapFirebaseEntries(pieces) : null;

    public static async Task<EquipmentSlotLevelsDto?> GetEquipmentSlotLevelsAsync(bool forceRefresh) =>
        Levels((await Read(forceRefresh))?.slotLevels);

    /// <summary>Lets the server check what is worn. Null also when something has changed meanwhile.</summary>
    public static async Task<EquipmentValidationResultDto?> ValidateEquippedLoadoutAsync()
    {
        ServerAnswer<EquipmentValidateResponse> answer = await BackendClient.Ask(
            Client.ValidateEquippedLoadoutAsync(CancellationToken.None)
        );
        if (
            answer.Said is not { equipment: { } equipment } said
            || RewardSettlement.IsProtectedFromRead(RewardSettlement.EquipmentBarrierKey, answer.Asked)
        )
            return null;
        return new()
        {
            ok = said.ok,
            error = said.error,
            equipment = MapFirebaseEntries(equipment),
        };
    }

    /// <param name="refused">Called with the server's reason when it refuses.</param>
    public static Task<List<EquipmentEntryDto>?> SetProtectedAsync(
        string instanceId,
        bool isProtected,
        Action<string>? refused = null
    )
    {
        var request = new EquipmentSetProtectedRequest
        {
            instanceId = instanceId,
            isProtected = isProtected,
            idempotencyKey = PurseCalls.NewKey,
        };
        return Change(
            () => Client.SetProtectedAsync(request, CancellationToken.None),
            pieces => pieces.Exists(piece => piece.InstanceId == instanceId && piece.IsProtected == isProtected),
            refused
        );
    }

    public static Task<List<EquipmentEntryDto>?> MergeEquipmentAsync(
        List<string>? instanceIdsToRemove,
        int newItemId,
        int currentRarity,
        string baseInstanceId
    )
    {
        var single = new EquipmentMergeRequest
        {
            instanceIdsToRemove = instanceIdsToRemove ?? [],
            newItemId = newItemId,
            currentRarity = currentRarity,
            baseInstanceId = baseInstanceId,
            settleCostOnServer = true,
        };
        return Listed(UntoldEquipment.Now?.Merge(single, null));
    }

    public static async Task<List<EquipmentEntryDto>?> MergeEquipmentBatchAsync(
        List<MergeEquipmentBatchEntryDto>? merges
    )
    {
        if (merges is not { Count: > 0 })
            return [];
        var batch = new EquipmentMergeBatchRequest
        {
            merges = merges.ConvertAll(static merge => new EquipmentMergeBatchEntry
            {
                instanceIdsToRemove = merge.InstanceIdsToRemove,
                newItemId = merge.NewItemId,
                currentRarity = merge.CurrentRarity,
            }),
        };
        return await Listed(UntoldEquipment.Now?.Merge(null, batch));
    }

    /// <inheritdoc cref="EquipmentEntries.FromServer"/>
    public static List<EquipmentEntryDto> MapFirebaseEntries(List<EquipmentEntryFb>? source) =>
        EquipmentEntries.FromServer(source);

    /// <summary>Takes over what came with the answer to a change, or with another answer.</summary>
    public static List<EquipmentEntryDto>? ApplyAuthoritativeSnapshot(EquipmentStateResponse? state)
    {
        if (state?.items is null)
            return null;
        NoteChange();
        Known.Update(state);
        return MapFirebaseEntries(state.items);
    }

    /// <summary>
    /// Takes over the pieces that came with the answer to a change, and returns what to show. If nobody knows whether
    /// they are the newest, they must do until the pieces are read.
    /// </summary>
    /// <inheritdoc cref="TryTakeOver"/>
    internal static async Task<List<EquipmentEntryDto>> TakeOver(EquipmentStateResponse told, ReadTicket asked) =>
        await TryTakeOver(told, asked) ?? ApplyAuthoritativeSnapshot(told) ?? [];

    /// <summary>
    /// Takes over the pieces that came with an answer, and returns what to show. If another list was confirmed since
    /// the server was asked, nobody knows which of the two is newer, and the pieces are read. Null if that fails; then
    /// they are read later.
    /// </summary>
    /// <param name="asked">When the server was asked, as the answer says.</param>
    internal static async Task<List<EquipmentEntryDto>?> TryTakeOver(EquipmentStateResponse told, ReadTicket asked) =>
        RewardSettlement.IsProtectedFromRead(RewardSettlement.EquipmentBarrierKey, asked)
            ? await ReadNewest()
            : ApplyAuthoritativeSnapshot(told);

    /// <summary>
    /// Reads the pieces to show them. Whatever the server was asked before is then older, though its answer may come
    /// later. Without an answer they are read again after a pause.
    /// </summary>
    internal static async Task<List<EquipmentEntryDto>?> ReadNewest()
    {
        List<EquipmentEntryDto>? now = await GetEquipmentAsync(forceRefresh: true);
        if (now is null)
            RewardSettlement.RecoverLater(RewardSettlement.Domain.Equipment);
        else
            RewardSettlement.MarkExact(RewardSettlement.EquipmentBarrierKey);
        return now;
    }

    /// <param name="applyToManager">Whether the answer changes the bag, too. A refusal always does.</param>
    /// <param name="asked">The ticket that was taken before the request. By default, the answer counts as new.</param>
    public static async Task ApplyRecoveredMutationResponse(
        ItemMutationJournal.Scope scope,
        EquipmentMutationResponse? response,
        bool applyToManager,
        ReadTicket? asked = null
    )
    {
        if (!scope.IsCurrent || response?.items is null)
            return;
        ReadTicket since = asked ?? RewardSettlement.CaptureReadTicket();
        if (response.hasPhantasmStoneBalance)
            UserCurrencyManager
                .Instance.Currencies.TakeBalance(
                    ItemIDType.PhantasmStone,
                    response.phantasmStone,
                    since,
                    isRepeated: false
                )
                .Watch("reading the purse");
        List<EquipmentEntryDto> pieces = await TakeOver(
            new() { items = response.items, slotLevels = response.slotLevels },
            since
        );
        if (applyToManager || !response.ok)
            EquipmentManager.Instance.ApplyRecoveredEquipmentState(scope, pieces);
    }

    /// <summary>Called before something changes. A list that is being read may lack it, so it is read again.</summary>
    public static void InvalidateEquipmentStateReads() => Known.Expire();

    /// <summary>Called when the server has confirmed a change. Lists that are still being read are older.</summary>
    public static void NoteChange()
    {
        RewardSettlement.MarkExact(RewardSettlement.EquipmentBarrierKey);
        InvalidateEquipmentStateReads();
    }

    public static void ClearAccountScopedCache()
    {
        Known.Invalidate();
        Game.Own<Session>().Turns = new();
        EquipmentMutationRecovery.ClearSessionCache();
    }

    /// <summary>
    /// Sends a change of the equipment once all earlier ones are answered. Without an answer it is sent once more.
    /// </summary>
    /// <param name="send">Sends the same key each time, so that the change counts once.</param>
    internal static Task<ServerAnswer<T>> Send<T>(Func<Task<T>> send)
        where T : class =>
        Game.Own<Session>()
            .Turns.Take(async () =>
            {
                ServerAnswer<T> answer;
                int tries = 0;
                do
                {
                    InvalidateEquipmentStateReads();
                    answer = await BackendClient.Ask(send());
                    tries++;
                } while (tries < Tries && answer is { Said: null, IsForGood: false, Refused: not NotNow });
                return answer;
            });

    /// <summary>Makes a change. If its answer is lost, the server's list of pieces shows whether it was made.</summary>
    static async Task<List<EquipmentEntryDto>?> Change(
        Func<Task<EquipmentMutationResponse>> send,
        Predicate<List<EquipmentEntryDto>> isDone,
        Action<string>? refused = null
    )
    {
        ServerAnswer<EquipmentMutationResponse> answer = await Send(send);
        if (answer.Granted is { items: { } pieces, slotLevels: var levels })
            return await TakeOver(new() { items = pieces, slotLevels = levels }, answer.Asked);
        if (answer.Said is not null || answer.IsForGood)
        {
            refused?.Invoke(answer.Refused ?? "");
            return null;
        }
        List<EquipmentEntryDto>? now = await GetEquipmentAsync(forceRefresh: true);
        return now is not null && isDone(now) ? now : null;
    }

    static async Task<EquipmentStateResponse?> Read(bool isForced)
    {
        if (AuthRuntimeContext.Uid.Length == 0)
            return null;
        Task<EquipmentStateResponse> asked = Known.GetAsync(
            static () => Client.GetStateAsync(CancellationToken.None),
            isForced,
            CancellationToken.None
        );
        return (await BackendClient.Ask(asked)).Said;
    }

    /// <param name="change">Null while the disk can't note it.</param>
    static async Task<List<EquipmentEntryDto>?> Listed(Task<EquipmentMutationResponse?>? change) =>
        change is not null && await change is { ok: true, items: { } items } ? MapFirebaseEntries(items) : null;

    static EquipmentSlotLevelsDto? Levels(EquipmentSlotLevelsFb? told) =>
        told is null
            ? null
            : new()
            {
                Earring = told.Earring,
                Necklace = told.Necklace,
                Ring = told.Ring,
                Bracelet = told.Bracelet,
            };

    /// <summary>What is remembered of the account that plays.</summary>
    sealed class Session
    {
        /// <summary>
        /// The pieces and the slots. An answer that lacks one of the two isn't kept, or nobody would ask for the other.
        /// </summary>
        public ReadCache<EquipmentStateResponse> Known { get; } =
            new(TimeSpan.FromSeconds(60), static told => told is { items: not null, slotLevels: not null })
            {
                // Whoever has asked for the pieces takes them over himself: he knows which of them are new.
                TakeOver = static told => EquipmentManager.Instance.TakeSlotLevels(told.slotLevels!), // It has both.
            };

        /// <summary>Each change waits for the answer to the one before.</summary>
        public RequestTurns Turns { get; set; } = new();
    }
}
