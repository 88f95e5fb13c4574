using Engine;
using OutGame.Backend;
using static EquipmentMutationRecovery;

/// <summary>
/// What one account has put on, taken off and merged, until the server has decided. Each change is on the disk before
/// it is sent. It is sent with the same key until there is an answer, and only then leaves the disk.
/// </summary>
sealed class UntoldEquipment(ItemMutationJournal.Scope scope)
{
    const string ForGood = "INVALID_ARGUMENT";

    readonly ItemJournal<EquipJournal> _worn = new(scope, "equipment-equip", IsWhole);
    readonly ItemJournal<MergeOperation> _merge = new(scope, "equipment-merge", IsWhole);

    /// <summary>A merge first sends all that is older, and nothing may come between.</summary>
    readonly RequestTurns _turns = new();

    /// <summary>The sending of all that waits; null until there was one.</summary>
    Task? _sending;

    /// <summary>Whether more is to be sent once <see cref="_sending"/> is through.</summary>
    bool _isMore;

    /// <summary>What was put on and taken off, the oldest first.</summary>
    public IReadOnlyList<EquipOperation> Worn => _worn.Pending?.operations ?? [];

    /// <summary>
    /// The ids of the pieces that are being merged, in the order of the request. Without an answer nobody knows whether
    /// they still exist.
    /// </summary>
    public IReadOnlyList<string> Merging =>
        _merge.Pending switch
        {
            { isBatch: true, batch: { } batch } =>
            [
                .. batch.merges.SelectMany(static merge => merge.instanceIdsToRemove),
            ],
            { isBatch: false, single: { } single } => single.instanceIdsToRemove,
            _ => [],
        };

    /// <summary>
    /// That of the account that plays now. Null while the disk can't be read, or nobody is signed in.
    /// </summary>
    public static UntoldEquipment? Now => Of(ItemMutationJournal.Capture());

    /// <inheritdoc cref="Now"/>
    public static UntoldEquipment? Of(ItemMutationJournal.Scope scope)
    {
        Dictionary<ItemMutationJournal.Scope, UntoldEquipment> all = Game.Own<Read>().All;
        if (all.TryGetValue(scope, out UntoldEquipment? known))
            return known;
        known = new(scope);
        if (!known._worn.TryRead() || !known._merge.TryRead())
            return null;
        all[scope] = known;
        return known;
    }

    /// <summary>The journals are read from the disk again when somebody needs them.</summary>
    public static void ForgetAll() => Game.Own<Read>().All.Clear();

    /// <summary>False when the disk refuses; then nothing may change.</summary>
    public bool TryWear(string piece, string? slot, bool unequip) =>
        TryKeep([
            .. Worn,
            new()
            {
                instanceId = piece,
                slot = slot,
                unequip = unequip,
                key = PurseCalls.NewKey,
            },
        ]);

    /// <summary>Sends all that waits. If that is under way already, this ends together with it.</summary>
    public Task SendAll()
    {
        _isMore = true;
        if (_sending is not { IsCompleted: false })
            _sending = SendMore();
        return _sending;
    }

    /// <summary>Sends a waiting merge first, since it is older than all that is worn now.</summary>
    /// <returns>The server's last answer, or null.</returns>
    public Task<EquipmentMutationResponse?> Send() =>
        _turns.Take(async () =>
            _merge.Pending is { } merge && await SendMerge(merge) is null ? null : await SendWorn()
        );

    /// <summary>
    /// Sends one merge or one batch of them. Null when nothing was merged, or when the server hasn't answered yet. In
    /// that case the same request gets the answer to the first one later.
    /// </summary>
    public Task<EquipmentMutationResponse?> Merge(EquipmentMergeRequest? single, EquipmentMergeBatchRequest? batch)
    {
        WireJson json = Game.Own<WireJson>();
        var wanted = new MergeOperation
        {
            isBatch = batch is not null,
            single = single is null ? null : json.Copy(single),
            batch = batch is null ? null : json.Copy(batch),
        };
        SetKey(wanted, "");
        wanted.identity = json.Write(wanted);
        return _turns.Take(() => Merge(wanted));
    }

    /// <summary>Sends everything that is older than the new merge first.</summary>
    async Task<EquipmentMutationResponse?> Merge(MergeOperation wanted)
    {
        if (_merge.Pending is { } pending)
        {
            bool isSame = pending.identity == wanted.identity;
            EquipmentMutationResponse? earlier = await SendMerge(pending);
            if (earlier is null || isSame)
                return earlier;
            // The earlier merge has used up pieces. The player must see that before he merges others.
            if (earlier.ok)
                return null;
        }
        await SendWorn();
        if (Worn.Count > 0)
            return null;
        SetKey(wanted, PurseCalls.NewKey);
        return _merge.TryKeep(wanted) ? await SendMerge(wanted) : null;
    }

    async Task SendMore()
    {
        await Task.Yield();
        // More may have come while it was sending.
        while (_isMore)
        {
            _isMore = false;
            await Send();
        }
    }

    async Task<EquipmentMutationResponse?> SendWorn()
    {
        EquipmentMutationResponse? last = null;
        while (Worn is [var first, ..])
        {
            ReadTicket asked = RewardSettlement.CaptureReadTicket();
            EquipmentMutationResponse? answer = await Decide(() => Ask(first), isEquip: true);
            // The list is read again, since more changes may have come meanwhile.
            if (answer is null || !TryKeep([.. Worn.Skip(1)]))
                return null;
            last = answer;
            await Show(answer, asked);
        }
        return last;
    }

    /// <summary>Sends a merge that is on the disk. Null when it has to wait there longer.</summary>
    async Task<EquipmentMutationResponse?> SendMerge(MergeOperation merge)
    {
        ReadTicket asked = RewardSettlement.CaptureReadTicket();
        EquipmentMutationResponse? answer = await Decide(() => Ask(merge), isEquip: false);
        if (answer is null || !_merge.TryKeep(null))
            return null;
        await Show(answer, asked);
        return answer;
    }

    /// <summary>
    /// A final refusal brings no list of pieces. They are read anew, or the screen would go on showing the refused
    /// change.
    /// </summary>
    async Task Show(EquipmentMutationResponse answer, ReadTicket asked)
    {
        if (answer.items is not null)
            await EquipmentService.ApplyRecoveredMutationResponse(scope, answer, applyToManager: true, asked);
        else if (await EquipmentService.ReadNewest() is { } now)
            EquipmentManager.Instance.ApplyRecoveredEquipmentState(scope, now);
        else
            EquipmentManager.Instance.LoadFromRuntime();
    }

    bool TryKeep(List<EquipOperation> worn) => _worn.TryKeep(worn.Count > 0 ? new() { operations = worn } : null);

    /// <summary>Null while the server hasn't decided. Then the change stays on the disk.</summary>
    static async Task<EquipmentMutationResponse?> Decide(Func<Task<EquipmentMutationResponse>> send, bool isEquip)
    {
        ServerAnswer<EquipmentMutationResponse> answer = await EquipmentService.Send(send);
        bool canNotBeWorn = isEquip && answer.Refused == EquipmentService.NotNow;
        if (canNotBeWorn || answer.IsForGood)
            return new() { error = ForGood };
        if (answer.Said is { } said && IsDecision(said))
            return said;
        // Sent again once the pieces could be read: on a dead line, each try would hold up the player's next merge.
        RewardSettlement.RecoverLater(RewardSettlement.Domain.Equipment);
        return null;
    }

    /// <summary>Whether the server has decided. Only a final refusal may come without a list of pieces.</summary>
    static bool IsDecision(EquipmentMutationResponse said) =>
        said.items is null ? said is { ok: false, error: ForGood } : said.ok || said.error.Length > 0;

    static Task<EquipmentMutationResponse> Ask(EquipOperation change) =>
        change.unequip
            ? BackendClients.Equipment.UnequipAsync(
                new() { instanceId = change.instanceId, idempotencyKey = change.key },
                CancellationToken.None
            )
            : BackendClients.Equipment.EquipAsync(
                new()
                {
                    instanceId = change.instanceId,
                    slot = change.slot ?? "",
                    idempotencyKey = change.key,
                },
                CancellationToken.None
            );

    static Task<EquipmentMutationResponse> Ask(MergeOperation merge) =>
        merge is { isBatch: true, batch: { } batch }
            ? BackendClients.Equipment.MergeBatchAsync(batch, CancellationToken.None)
            // A merge that is no batch has a single request.
            : BackendClients.Equipment.MergeAsync(merge.single!, CancellationToken.None);

    static void SetKey(MergeOperation merge, string key)
    {
        if (merge.single is { } single)
            single.idempotencyKey = key;
        if (merge.batch is { } batch)
            batch.idempotencyKey = key;
    }

    static bool IsWhole(EquipJournal journal) =>
        journal.operations.TrueForAll(static change => change is { instanceId.Length: > 0, key.Length: > 0 });

    static bool IsWhole(MergeOperation merge) =>
        !string.IsNullOrEmpty(merge.identity)
        && !string.IsNullOrEmpty(merge.isBatch ? merge.batch?.idempotencyKey : merge.single?.idempotencyKey);

    /// <summary>The journals that were read so far.</summary>
    sealed class Read
    {
        public Dictionary<ItemMutationJournal.Scope, UntoldEquipment> All { get; } = [];
    }
}
