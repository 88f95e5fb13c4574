using Engine;
using OutGame.Backend;

/// <summary>
/// Makes sure that the server hears of each piece that was put on, taken off or merged. Each change is written to the
/// disk before it is sent. It is sent with the same key until the server has decided, and only then leaves the disk.
/// </summary>
public static class EquipmentMutationRecovery
{
    const string ForGood = "INVALID_ARGUMENT";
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
        if (string.IsNullOrEmpty(instanceId) || EquipmentJournals.Of(scope) is not { } journals)
            return false;
        return journals.TryKeep(
            new EquipJournal
            {
                operations =
                [
                    .. journals.Equip.operations,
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
        EquipmentJournals.Of(scope) is { } journals ? [.. journals.Equip.operations] : [];

    /// <summary>Sends all that still waits. If that is under way already, this ends together with it.</summary>
    public static Task RecoverAsync(ItemMutationJournal.Scope scope)
    {
        if (EquipmentJournals.Of(scope) is not { } journals)
            return Task.CompletedTask;
        journals.IsWanted = true;
        if (journals.Recovery is not { IsCompleted: false })
            journals.Recovery = Recover(journals);
        return journals.Recovery;
    }

    /// <summary>The server's last answer, or null.</summary>
    public static async Task<EquipmentMutationResponse?> EquipAsync(string instanceId, string? slot, bool unequip)
    {
        ItemMutationJournal.Scope scope = ItemMutationJournal.Capture();
        return TryQueueEquip(scope, instanceId, slot, unequip)
            ? await SendWaiting(EquipmentJournals.Of(scope)!) // The change was queued there.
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
        if (EquipmentJournals.Of(scope) is not { } journals)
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
        return await journals.Turns.Take(() => Merge(journals, wanted));
    }

    public static void ClearSessionCache() => EquipmentJournals.Forget();

    /// <summary>Sends everything that is older than the new merge first.</summary>
    static async Task<EquipmentMutationResponse?> Merge(EquipmentJournals journals, MergeOperation wanted)
    {
        if (journals.Merge is { } pending)
        {
            bool isSame = pending.identity == wanted.identity;
            EquipmentMutationResponse? earlier = await SendMerge(journals, pending, applyToManager: !isSame);
            if (earlier is null || isSame)
                return earlier;
            // The earlier merge has used up pieces. The player must see that before he merges others.
            if (earlier.ok)
                return null;
        }
        await FlushEquips(journals);
        if (journals.Equip.operations.Count > 0)
            return null;
        SetKey(wanted, PurseCalls.NewKey);
        return journals.TryKeep(wanted) ? await SendMerge(journals, wanted, applyToManager: false) : null;
    }

    static async Task Recover(EquipmentJournals journals)
    {
        await Task.Yield();
        // More may have come while it was sending.
        while (journals.IsWanted)
        {
            journals.IsWanted = false;
            await SendWaiting(journals);
        }
    }

    /// <summary>Sends a waiting merge first, since it is older than all waiting changes of what is worn.</summary>
    static Task<EquipmentMutationResponse?> SendWaiting(EquipmentJournals journals) =>
        journals.Turns.Take(async () =>
        {
            if (journals.Merge is { } merge && await SendMerge(journals, merge, applyToManager: true) is null)
                return null;
            return await FlushEquips(journals);
        });

    static async Task<EquipmentMutationResponse?> FlushEquips(EquipmentJournals journals)
    {
        EquipmentMutationResponse? last = null;
        while (journals.Equip.operations is [var first, ..])
        {
            EquipmentMutationResponse? answer = await Decide(() => Send(first), isEquip: true);
            // The list is read again, since more changes may have come meanwhile.
            if (
                answer is null
                || !journals.TryKeep(new EquipJournal { operations = [.. journals.Equip.operations.Skip(1)] })
            )
                return null;
            last = answer;
            await Apply(journals.Scope, answer, applyToManager: true);
        }
        return last;
    }

    /// <summary>Sends a merge that is on the disk. Null when it has to wait there longer.</summary>
    static async Task<EquipmentMutationResponse?> SendMerge(
        EquipmentJournals journals,
        MergeOperation merge,
        bool applyToManager
    )
    {
        EquipmentMutationResponse? answer = await Decide(() => Send(merge), isEquip: false);
        if (answer is null || !journals.TryKeep((MergeOperation?)null))
            return null;
        await Apply(journals.Scope, answer, applyToManager);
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
}
