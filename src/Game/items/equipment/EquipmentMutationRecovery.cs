using Engine;
using OutGame.Backend;

/// <summary>
/// Makes sure that the server hears of each piece that was put on, taken off or merged. Each change is written to the
/// disk before it is sent. It is sent with the same key until the server has decided, and only then leaves the disk.
/// </summary>
public static class EquipmentMutationRecovery
{
    const string Equips = "equipment-equip",
        Merges = "equipment-merge",
        ForGood = "INVALID_ARGUMENT";
    const int Tries = 2;

    /// <summary>The changes that wait, the oldest first.</summary>
    public sealed class EquipJournal
    {
        public List<EquipOperation> operations = [];
    }

    public sealed class EquipOperation
    {
        public string instanceId = "";

        /// <summary>The name of an <see cref="EquipmentType"/>.</summary>
        public string? slot;
        public bool unequip;
        public string key = "";
    }

    /// <summary>A single merge or a batch of them.</summary>
    public sealed class MergeOperation
    {
        public bool isBatch;
        public EquipmentMergeRequest? single;
        public EquipmentMergeBatchRequest? batch;

        /// <summary>The request as text, without its key. It shows whether a later request asks for the same.</summary>
        public string identity = "";
    }

    /// <summary>False when the disk refuses; then nothing may change.</summary>
    public static bool TryQueueEquip(ItemMutationJournal.Scope scope, string instanceId, string? slot, bool unequip)
    {
        if (string.IsNullOrEmpty(instanceId) || SessionOf(scope) is not { } session)
            return false;
        return session.TryKeep(
            new EquipJournal
            {
                operations =
                [
                    .. session.Equip.operations,
                    new()
                    {
                        instanceId = instanceId,
                        slot = slot,
                        unequip = unequip,
                        key = PurseCalls.NewKey,
                    },
                ],
            }
        );
    }

    /// <summary>The changes of what is worn that the server doesn't know yet, in order.</summary>
    public static IReadOnlyList<EquipOperation> GetPendingEquipmentOperations(ItemMutationJournal.Scope scope) =>
        SessionOf(scope) is { } session ? [.. session.Equip.operations] : [];

    /// <summary>Sends all that still waits. If that is under way already, this ends together with it.</summary>
    public static Task RecoverAsync(ItemMutationJournal.Scope scope)
    {
        if (SessionOf(scope) is not { } session)
            return Task.CompletedTask;
        session.IsWanted = true;
        if (session.Recovery is not { IsCompleted: false })
            session.Recovery = Recover(session);
        return session.Recovery;
    }

    /// <summary>The server's last answer, or null.</summary>
    public static async Task<EquipmentMutationResponse?> EquipAsync(string instanceId, string? slot, bool unequip)
    {
        ItemMutationJournal.Scope scope = ItemMutationJournal.Capture();
        return TryQueueEquip(scope, instanceId, slot, unequip)
            ? await SendWaiting(SessionOf(scope)!) // The change was queued there.
            : null;
    }

    /// <summary>
    /// Sends one merge or one batch of them. Null when nothing was merged, or when the server hasn't answered yet. In
    /// that case the same request gets the answer to the first one later.
    /// </summary>
    public static async Task<EquipmentMutationResponse?> MergeAsync(
        EquipmentMergeRequest? single,
        EquipmentMergeBatchRequest? batch
    )
    {
        ItemMutationJournal.Scope scope = ItemMutationJournal.Capture();
        if (SessionOf(scope) is not { } session)
            return null;
        WireJson json = Game.Own<WireJson>();
        var wanted = new MergeOperation
        {
            isBatch = batch is not null,
            single = single is null ? null : json.Copy(single),
            batch = batch is null ? null : json.Copy(batch),
        };
        SetKey(wanted, "");
        wanted.identity = json.Write(wanted);
        return await session.Turns.Take(() => Merge(session, wanted));
    }

    public static void ClearSessionCache() => Game.Own<Sessions>().All.Clear();

    /// <summary>Sends everything that is older than the new merge first.</summary>
    static async Task<EquipmentMutationResponse?> Merge(Session session, MergeOperation wanted)
    {
        if (session.Merge is { } pending)
        {
            bool isSame = pending.identity == wanted.identity;
            EquipmentMutationResponse? earlier = await SendMerge(session, pending, applyToManager: !isSame);
            if (earlier is null || isSame)
                return earlier;
            // The earlier merge has used up pieces. The player must see that before he merges others.
            if (earlier.ok)
                return null;
        }
        await FlushEquips(session);
        if (session.Equip.operations.Count > 0)
            return null;
        SetKey(wanted, PurseCalls.NewKey);
        return session.TryKeep(wanted) ? await SendMerge(session, wanted, applyToManager: false) : null;
    }

    static async Task Recover(Session session)
    {
        await Task.Yield();
        // More may have come while it was sending.
        while (session.IsWanted)
        {
            session.IsWanted = false;
            await SendWaiting(session);
        }
    }

    /// <summary>Sends a waiting merge first, since it is older than all waiting changes of what is worn.</summary>
    static Task<EquipmentMutationResponse?> SendWaiting(Session session) =>
        session.Turns.Take(async () =>
        {
            if (session.Merge is { } merge && await SendMerge(session, merge, applyToManager: true) is null)
                return null;
            return await FlushEquips(session);
        });

    static async Task<EquipmentMutationResponse?> FlushEquips(Session session)
    {
        EquipmentMutationResponse? last = null;
        while (session.Equip.operations is [var first, ..])
        {
            EquipmentMutationResponse? answer = await Decide(() => Send(first), isEquip: true);
            // The list of the session is read again, since more changes may have come meanwhile.
            if (
                answer is null
                || !session.TryKeep(new EquipJournal { operations = [.. session.Equip.operations.Skip(1)] })
            )
                return null;
            last = answer;
            await Apply(session.Scope, answer, applyToManager: true);
        }
        return last;
    }

    /// <summary>Sends a merge that is on the disk. Null when it has to wait there longer.</summary>
    static async Task<EquipmentMutationResponse?> SendMerge(Session session, MergeOperation merge, bool applyToManager)
    {
        EquipmentMutationResponse? answer = await Decide(() => Send(merge), isEquip: false);
        if (answer is null || !session.TryKeep((MergeOperation?)null))
            return null;
        await Apply(session.Scope, answer, applyToManager);
        return answer;
    }

    /// <summary>
    /// A final refusal brings no list of pieces. They are read anew, or the screen would go on showing the refused
    /// change.
    /// </summary>
    static async Task Apply(ItemMutationJournal.Scope scope, EquipmentMutationResponse answer, bool applyToManager)
    {
        if (answer.items is not null)
            EquipmentService.ApplyRecoveredMutationResponse(scope, answer, applyToManager);
        else if (await EquipmentService.GetEquipmentAsync(forceRefresh: true) is { } now)
            EquipmentManager.Instance.ApplyRecoveredEquipmentState(scope, now);
        else
            EquipmentManager.Instance.LoadFromRuntime();
    }

    /// <summary>Null until the server has decided.</summary>
    static async Task<EquipmentMutationResponse?> Decide(Func<Task<EquipmentMutationResponse>> send, bool isEquip)
    {
        for (int tried = 0; tried < Tries; tried++)
        {
            ServerAnswer<EquipmentMutationResponse> answer = await BackendClient.Ask(
                EquipmentService.InTurn(() =>
                {
                    EquipmentService.InvalidateEquipmentStateReads();
                    return send();
                })
            );
            bool canNotBeWorn = isEquip && answer.Problem is BackendApiException { Code: "FAILED_PRECONDITION" };
            if (canNotBeWorn || answer.IsForGood)
                return new() { error = ForGood };
            if (answer.Said is { } said && IsDecision(said))
                return said;
        }
        return null;
    }

    /// <summary>Whether the server has decided. Only a final refusal may come without a list of pieces.</summary>
    static bool IsDecision(EquipmentMutationResponse said) =>
        said.items is null ? said is { ok: false, error: ForGood } : said.ok || said.error.Length > 0;

    static Task<EquipmentMutationResponse> Send(EquipOperation change) =>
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

    static Task<EquipmentMutationResponse> Send(MergeOperation merge) =>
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

    /// <summary>Null while the disk can't be read, or nobody is signed in.</summary>
    static Session? SessionOf(ItemMutationJournal.Scope scope)
    {
        Dictionary<ItemMutationJournal.Scope, Session> all = Game.Own<Sessions>().All;
        if (all.TryGetValue(scope, out Session? known))
            return known;
        if (
            !ItemMutationJournal.TryRead(scope, Equips, out EquipJournal? equips, IsWhole)
            || !ItemMutationJournal.TryRead(scope, Merges, out MergeOperation? merge, IsWhole)
        )
            return null;
        known = new(scope, equips ?? new(), merge);
        all[scope] = known;
        return known;
    }

    static bool IsWhole(EquipJournal journal) =>
        journal.operations.TrueForAll(static change => change is { instanceId.Length: > 0, key.Length: > 0 });

    static bool IsWhole(MergeOperation merge) =>
        !string.IsNullOrEmpty(merge.identity)
        && !string.IsNullOrEmpty(merge.isBatch ? merge.batch?.idempotencyKey : merge.single?.idempotencyKey);

    sealed class Sessions
    {
        public Dictionary<ItemMutationJournal.Scope, Session> All { get; } = [];
    }

    /// <summary>The changes of one account that wait, as they are on the disk.</summary>
    sealed class Session(ItemMutationJournal.Scope scope, EquipJournal equip, MergeOperation? merge)
    {
        public ItemMutationJournal.Scope Scope => scope;
        public RequestTurns Turns { get; } = new();
        public EquipJournal Equip { get; private set; } = equip;
        public MergeOperation? Merge { get; private set; } = merge;
        public Task? Recovery { get; set; }
        public bool IsWanted { get; set; }

        public bool TryKeep(EquipJournal waiting)
        {
            if (!ItemMutationJournal.TryWrite(scope, Equips, waiting.operations.Count > 0 ? waiting : null))
                return false;
            Equip = waiting;
            return true;
        }

        public bool TryKeep(MergeOperation? waiting)
        {
            if (!ItemMutationJournal.TryWrite(scope, Merges, waiting))
                return false;
            Merge = waiting;
            return true;
        }
    }
}
