/*
 * Builds the payload of each event and passes it to Emit with a dedup key, or with null where
 * repeats may be told. Most words from fixed lists go through RtAllowlist.Coerce first, and the
 * keys are made from the coerced words, so key and event agree. BeginAction and BeginWait return
 * an object that holds the start time and the owner of that moment; later calls take it back to
 * work out elapsed time and to name the same owner. A caller that tells the player's strength
 * first gets an id from NewSnapshotId, then gives it to EmitState and EmitLoadout, which ties
 * their events together.
 */
namespace OutGame.Analytics;

/// <summary>Puts together the values of each event. Programs that read the events rely on their order.</summary>
public sealed partial class RetentionTelemetryCore
{
    /// <summary>
    /// The fingerprint last sent for each slot key. EmitLoadout compares against it to skip places
    /// that are unchanged.
    /// </summary>
    readonly Dictionary<string, string> _lastLoadout = [];

    /// <summary>
    /// The id is drawn before anything is sent. When EmitState then doesn't return Sent,
    /// SnapshotState drops this id and goes on using the earlier one.
    /// </summary>
    public string NewSnapshotId()
    {
        EnsureSession();
        return NextId("s", ref _snapshotSeq);
    }

    // How strong the player is.

    public RtEmitOutcome EmitState(
        string snapshotId,
        string? runId,
        string? stageKey,
        string? highestStageKey,
        long? astraAtk,
        long? astraHp,
        string characterId,
        long? characterRank,
        string authority
    ) =>
        Emit(
            RtEvent.State,
            new RtPayload()
                .Add("snapshot_id", snapshotId)
                .Add("run_id", runId)
                .Add("stage_key", stageKey)
                .Add("highest_stage_key", highestStageKey)
                .Add("astra_atk", astraAtk)
                .Add("astra_hp", astraHp)
                .Add("character_id", characterId)
                .Add("character_rank", characterRank)
                .Add("authority", RtAllowlist.Coerce("authority", authority)),
            dedupKey: null
        );

    /// <summary>Tells all places the first time, then only those that have changed.</summary>
    /// <returns>How many were told.</returns>
    public int EmitLoadout(string snapshotId, IReadOnlyList<RtLoadoutSlot> slots, string authority)
    {
        int sent = 0;
        // The limit counts places looked at, not places sent. Those past
        // MaxLoadoutSlotsPerSnapshot are left out even when they have changed, so the order of the
        // list matters.
        for (int i = 0; i < Math.Min(slots.Count, MaxLoadoutSlotsPerSnapshot); i++)
        {
            RtLoadoutSlot slot = slots[i];
            // A key not seen before yields null, which differs from the fingerprint, so the place
            // is told the first time.
            if (_lastLoadout.GetValueOrDefault(slot.Key) == slot.Fingerprint)
                continue;
            // For an empty place the item, rarity and sublevel are null, while the level is still
            // passed on.
            RtEmitOutcome outcome = Emit(
                RtEvent.Loadout,
                new RtPayload()
                    .Add("snapshot_id", snapshotId)
                    .Add("item_kind", RtAllowlist.Coerce("item_kind", slot.ItemKind))
                    .Add("slot", slot.Slot)
                    .Add("item_id", slot.Equipped ? slot.ItemId : null)
                    .Add("rarity", slot.Equipped ? slot.Rarity : null)
                    .Add("level", slot.Level)
                    .Add("sublevel", slot.Equipped ? slot.SubLevel : null)
                    .Add("equipped", slot.Equipped)
                    .Add("authority", RtAllowlist.Coerce("authority", authority)),
                dedupKey: null
            );
            // A place that wasn't sent keeps its old entry, so the next call finds it different
            // again and retries.
            if (outcome != RtEmitOutcome.Sent)
                continue;
            _lastLoadout[slot.Key] = slot.Fingerprint;
            sent++;
        }
        return sent;
    }

    // A run.

    /// <summary>Only the first end of a run is told.</summary>
    public RtEmitOutcome EmitRun(
        string runId,
        string phase,
        string? stageKey,
        long? floor,
        string? result,
        long? elapsedMs,
        long? bossRemainingPct,
        string? snapshotId,
        string authority
    )
    {
        EnsureSession();
        string knownPhase = RtAllowlist.Coerce("run.phase", phase);
        // The three ends of a run share one key, whatever their phase. Once a death of run "r7"
        // has been sent, "run|r7|terminal" is stored, and a later clear of "r7" returns Duplicate
        // although its own key is different. Other phases, such as start and resume, leave this
        // null and skip the check.
        string? endKey = knownPhase is RtRunPhase.Death or RtRunPhase.Abandon or RtRunPhase.Clear
            ? $"run|{runId}|terminal"
            : null;
        if (endKey is not null && _dedup.Contains(endKey))
            return RtEmitOutcome.Duplicate;
        string key = $"run|{runId}|{knownPhase}";
        RtEmitOutcome outcome = Emit(
            RtEvent.Run,
            new RtPayload()
                .Add("run_id", runId)
                .Add("phase", knownPhase)
                .Add("stage_key", stageKey)
                .Add("floor", floor)
                .Add("result", CoerceGiven("run.result", result))
                .Add("elapsed_ms", elapsedMs)
                .Add("boss_remaining_pct", bossRemainingPct)
                .Add("snapshot_id", snapshotId)
                .Add("authority", RtAllowlist.Coerce("authority", authority)),
            key
        );
        // Stored only after a successful send. An end that didn't get out must not block the next
        // report of it.
        if (outcome == RtEmitOutcome.Sent && endKey is not null)
            _dedup.Add(endKey);
        return outcome;
    }

    // Actions, and what they cost.

    public RtOp BeginAction(string action, string? targetId, string? runId)
    {
        EnsureSession();
        // The run and the owner are fixed here. A confirmation that comes much later, perhaps
        // after another account has signed in, still carries the owner who began the action.
        var op = new RtOp(
            NextId("o", ref _opSeq),
            RtAllowlist.Coerce("action", action),
            targetId,
            runId,
            _monotonicMs(),
            OwnerSeq,
            OwnerUid
        );
        // The outcome isn't looked at: the caller gets its action back even when the attempt
        // wasn't sent, and can still report later phases.
        EmitAction(
            op,
            RtActionPhase.Attempt,
            result: null,
            reason: null,
            RtAuthority.ClientObserved,
            runIdOverride: null
        );
        return op;
    }

    /// <summary>
    /// An override replaces the run known at the start. OnRunStageBegin needs this, since an entry
    /// begins before the run that confirms it has an id. Elapsed time is null for the attempt
    /// itself; an action begun at 5000 and confirmed at 6200 gives 1200.
    /// </summary>
    public RtEmitOutcome EmitAction(
        RtOp op,
        string phase,
        string? result,
        string? reason,
        string authority,
        string? runIdOverride
    )
    {
        string knownPhase = RtAllowlist.Coerce("action.phase", phase),
            key = $"action|{op.OpId}|{knownPhase}";
        return Emit(
            RtEvent.Action,
            new RtPayload()
                .Add("op_id", op.OpId)
                .Add("action", op.Action)
                .Add("phase", knownPhase)
                .Add("target_id", op.TargetId)
                .Add("result", result)
                .Add("reason", CoerceGiven("reason", reason))
                .Add("elapsed_ms", knownPhase == RtActionPhase.Attempt ? null : Since(op.StartedMonoMs))
                .Add("run_id", string.IsNullOrEmpty(runIdOverride) ? op.RunId : runIdOverride)
                .Add("authority", RtAllowlist.Coerce("authority", authority)),
            key,
            op.OwnerSeq,
            op.OwnerUid
        );
    }

    public RtEmitOutcome EmitCost(
        RtOp op,
        string? resourceId,
        long? required,
        long? available,
        string phase,
        string? authority,
        long? nextResetAtMs,
        string? restriction
    )
    {
        // Resource, restriction and authority are part of the key, so one action can tell several
        // costs in the same phase. The amounts aren't: a second call that differs only in them has
        // the same key.
        string knownPhase = RtAllowlist.Coerce("action.phase", phase),
            knownAuthority = RtAllowlist.Coerce("authority", authority),
            key = $"cost|{op.OpId}|{knownPhase}|{resourceId}|{restriction}|{knownAuthority}";
        // The shortage is given only when both amounts are known and too little is there: 100
        // required and 30 available give 70. A null on either side makes the comparison false, and
        // the shortage is then null.
        return Emit(
            RtEvent.Cost,
            new RtPayload()
                .Add("op_id", op.OpId)
                .Add("resource_id", resourceId)
                .Add("required", required)
                .Add("available", available)
                .Add("shortage", available < required ? required - available : null)
                .Add("phase", knownPhase)
                .Add("authority", knownAuthority)
                .Add("next_reset_at_ms", nextResetAtMs)
                .Add("restriction", CoerceGiven("restriction", restriction)),
            key,
            op.OwnerSeq,
            op.OwnerUid
        );
    }

    // Rewards, and parts of the game.

    /// <param name="ownerUid">Whose reward it is; null for the account that plays.</param>
    public RtEmitOutcome EmitReward(
        string? opId,
        string source,
        string rewardId,
        string phase,
        long? claimableCount,
        string? resourceId,
        long? amount,
        long? nextResetAtMs,
        string authority,
        RtDedup dedup,
        string? ownerUid
    )
    {
        string knownSource = RtAllowlist.Coerce("reward.source", source),
            knownPhase = RtAllowlist.Coerce("reward.phase", phase);
        // The number goes into both the key and the event, so a reward of another account is kept
        // apart from those of the one that plays.
        int ownerSeq = ResolveOwnerSeqForUid(ownerUid);
        string? owner = string.IsNullOrEmpty(ownerUid) ? OwnerUid : ownerUid,
            key = KeyFor(dedup, $"reward|{knownSource}|{rewardId}|{knownPhase}", ownerSeq);
        return Emit(
            RtEvent.Reward,
            new RtPayload()
                .Add("op_id", opId)
                .Add("source", knownSource)
                .Add("reward_id", rewardId)
                .Add("phase", knownPhase)
                .Add("claimable_count", claimableCount)
                .Add("resource_id", resourceId)
                .Add("amount", amount)
                .Add("next_reset_at_ms", nextResetAtMs)
                .Add("authority", RtAllowlist.Coerce("authority", authority)),
            key,
            ownerSeq,
            owner
        );
    }

    public RtEmitOutcome EmitContent(
        string contentId,
        string phase,
        string? entryId,
        string? lockReason,
        long? required,
        long? current,
        long? nextAvailableAtMs,
        long? shownMs,
        RtDedup dedup
    )
    {
        string knownContent = RtAllowlist.Coerce("content_id", contentId),
            knownPhase = RtAllowlist.Coerce("content.phase", phase);
        // The lock reason and the amounts aren't in the key. Under RtDedup.Visit, which
        // ReportContentLocked uses, the same entry locked for a second reason has the same key
        // within that visit.
        string? key = KeyFor(dedup, $"content|{knownContent}|{knownPhase}|{entryId}", OwnerSeq);
        return Emit(
            RtEvent.Content,
            new RtPayload()
                .Add("content_id", knownContent)
                .Add("phase", knownPhase)
                .Add("entry_id", entryId)
                .Add("lock_reason", CoerceGiven("lock_reason", lockReason))
                .Add("required", required)
                .Add("current", current)
                .Add("next_available_at_ms", nextAvailableAtMs)
                .Add("shown_ms", shownMs)
                .Add("visit_id", CurrentVisitId),
            key
        );
    }

    // Waits.

    /// <param name="retryNo">0 for the first time.</param>
    public RtWait BeginWait(string action, string surface, string? opId, int retryNo)
    {
        // The visit is kept too, so the end of a wait names the visit in which it began, even if
        // another has started since.
        var wait = new RtWait(
            opId,
            RtAllowlist.Coerce("action", action),
            RtAllowlist.Coerce("surface", surface),
            CurrentVisitId,
            retryNo,
            _monotonicMs(),
            OwnerSeq,
            OwnerUid
        );
        EmitWait(wait, RtWaitPhase.Start, visibleMs: null, result: null, errorCode: null);
        return wait;
    }

    public RtEmitOutcome EndWait(RtWait wait, string result, string? errorCode)
    {
        if (wait.Ended)
            return RtEmitOutcome.Duplicate;
        // Set before sending, and not undone if sending fails. Unlike the end of a run, the end of
        // a wait therefore gets one try.
        wait.Ended = true;
        return EmitWait(
            wait,
            RtWaitPhase.End,
            Since(wait.StartedMonoMs),
            RtAllowlist.Coerce("wait.result", result),
            errorCode
        );
    }

    /// <summary>
    /// No dedup key is needed for the end, since EndWait checks Ended. A first try, with retry
    /// number 0, is told as null; 1 and above are told as they are.
    /// </summary>
    RtEmitOutcome EmitWait(RtWait wait, string phase, long? visibleMs, string? result, string? errorCode) =>
        Emit(
            RtEvent.Wait,
            new RtPayload()
                .Add("op_id", wait.OpId)
                .Add("action", wait.Action)
                .Add("phase", phase)
                .Add("surface", wait.Surface)
                .Add("visible_wait_ms", visibleMs)
                .Add("result", result)
                .Add("error_code", errorCode)
                .Add("retry_no", wait.RetryNo >= 1 ? wait.RetryNo : (long?)null)
                .Add("visit_id", wait.VisitId),
            dedupKey: null,
            wait.OwnerSeq,
            wait.OwnerUid
        );

    /// <summary>
    /// Never negative: a start at 5000 read against a clock at 4990 gives 0.
    /// </summary>
    long Since(long startedMonoMs) => Math.Max(0, _monotonicMs() - startedMonoMs);

    /// <summary>
    /// Keeps a missing optional word missing. Null and empty both become null and don't reach the
    /// allowlist.
    /// </summary>
    static string? CoerceGiven(string field, string? value) =>
        string.IsNullOrEmpty(value) ? null : RtAllowlist.Coerce(field, value);

    /// <summary>
    /// Session keys are scoped to the owner. Visit keys also end with the current visit, so the
    /// same thing can be told again in the next one. Any other value, such as RtDedup.None, gives
    /// null, which means no key at all.
    /// </summary>
    string? KeyFor(RtDedup dedup, string key, int ownerSeq) =>
        dedup switch
        {
            RtDedup.Session => OwnerScopedKey(key, ownerSeq),
            RtDedup.Visit => $"{OwnerScopedKey(key, ownerSeq)}|{CurrentVisitId}",
            _ => null,
        };
}
