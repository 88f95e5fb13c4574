/*
 * Sends a queued satiety payment and brings the run on this device into line with the answer. Pay
 * sorts the payment into special mode, server-named run or run named here, lets Ask choose the
 * endpoint, and then applies the answer to the purse or rejects the item. TakeBack clears away
 * what hangs on a refused payment: waiting queue items, the active run or the stored continue. The
 * reason travels between the two in the item's lastError, and both work on the ActiveRun of the
 * save.
 */
using Engine;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// The satiety that a run or a special mode costs. The run may be over long before the server hears of it. If the
/// server refuses, nothing of the run may stay, also while it is being played.
/// </summary>
static class RunPayment
{
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    /// <summary>
    /// Retry leaves the item untold, Rejected means that the payment or its run can't stand, and
    /// Success means that the purse has taken the answer, even if the run itself has ended since.
    /// </summary>
    public static async Task<ExecuteResult> Pay(QueueItem item, WalletSpendSatietyPayload said, CancellationToken ct)
    {
        bool isSpecialMode = said.suppressRunIdAssignment || IsEventModeSatietySpendKey(item.idempotencyKey);
        bool isServerNamed = !isSpecialMode && IsLegacyServerIssuedRunPayload(item.payloadJson);
        bool isNamedHere = said is { clientRunId.Length: > 0, clientRunSeed: > 0, clientKarmaRngSeed: > 0 };
        // A run named here needs its id and both seeds above zero. With an id but a seed of 0 the
        // payload fits none of the three kinds and is rejected before anything is sent.
        if (!isSpecialMode && !isServerNamed && !isNamedHere)
        {
            Log.Warning(
                "[DurableOutboundQueue] corrupt client-issued wallet spend payload; refusing to invent a new "
                    + $"session. version={said.clientRunSessionVersion} runIdMissing={said.clientRunId.Length == 0} "
                    + $"runSeed={said.clientRunSeed} karmaSeed={said.clientKarmaRngSeed}"
            );
            return ExecuteResult.Rejected;
        }
        // Captured before the request, so that the purse gets the moment of asking along with the
        // answer, not the moment of its arrival.
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        WalletSatietyResponse answer = await Ask(item.idempotencyKey, said, isSpecialMode, isServerNamed, ct);
        // A failure without a reason is no verdict. It must return before MarkTold, since the
        // change hasn't been settled yet.
        if (answer is { ok: false, error: "" })
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        bool isHis = isSpecialMode || IsRunOf(said, answer, isServerNamed);
        // Tried only if the answer doesn't fit the run that was paid for. An answer that is ok but
        // names a foreign run is rejected below unless this holds.
        bool isTakenOver = !isHis && MayTakeOver(said, answer),
            isAccepted = isHis || isTakenOver;
        if (!answer.ok || !isAccepted)
        {
            Log.Warning(
                $"[DurableOutboundQueue] wallet spend rejected. error={answer.error} legacy={isServerNamed} "
                    + $"suppress={isSpecialMode} client={UidSuffix(said.clientRunId)} server={UidSuffix(answer.runId)}"
            );
            // The purse sees the refusal too, but with both accept flags off, so that no run id is
            // taken from it.
            Purse.ApplyWalletSatietyResponse(
                answer,
                acceptRunId: false,
                suppressRunIdAssignment: isSpecialMode,
                acceptLegacyServerIssuedSession: false,
                asked
            );
            // TakeBack reads this to tell the result screen and the player why the run ended.
            item.lastError = answer.error;
            return ExecuteResult.Rejected;
        }
        bool hasServersName = isServerNamed || isTakenOver;
        // A repeated answer names a run that may have ended since.
        bool isOpen = !hasServersName || !answer.idempotent || await IsStillOpen(answer.runId, ct);
        // The payment still counts as done. Only the run is dropped, and the flags below keep the
        // ended run's id from being accepted.
        if (!isOpen)
            ForgetRunInProgress();
        Purse.ApplyWalletSatietyResponse(
            answer,
            acceptRunId: isOpen,
            suppressRunIdAssignment: isSpecialMode,
            acceptLegacyServerIssuedSession: hasServersName && isOpen,
            asked
        );
        return ExecuteResult.Success;
    }

    /// <summary>
    /// A disabled feature is never final, even if the error otherwise counts as one. A locked stage
    /// is final although IsForGood may not say so.
    /// </summary>
    public static bool IsRefusedForGood(BackendApiException refusal) =>
        !refusal.IsFeatureDisabledError && (refusal.IsForGood || IsStageLocked(refusal));

    /// <summary>
    /// The server will never know the run that was paid for, so it ends, and nothing of it is told any more.
    /// </summary>
    public static async Task TakeBack(QueueItem item)
    {
        // An unreadable payload gives an empty id, which skips the clean-up by run id.
        string runId = item.Payload<WalletSpendSatietyPayload>()?.clientRunId ?? "";
        if (runId.Length > 0)
        {
            // RunOf gives null for a satiety payment, so this item doesn't match itself. Deaths,
            // clears, reports and refunds of the run do.
            int removed = RemoveWhere(item.uid, other => RunCalls.RunOf(other) == runId);
            if (removed > 0)
            {
                Log.Warning(
                    "[DurableOutboundQueue] removed dependent run queue items after rejected spend. "
                        + $"runId={UidSuffix(runId)} removed={removed}"
                );
                // The run may have ended, and this device has counted what it was worth.
                RunEndCalls.Disown(runId, item.lastError);
            }
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            // The refused run is either the active one or the one kept for continuing. If it is
            // neither, the player has moved on, and his present run must stay untouched.
            if (save.ActiveRun.runId == runId)
            {
                // A hero who is still in the camp is told when he wants to leave it.
                if (save.ActiveRun.runInProgress)
                    TellWhy(item);
                ForgetRun(runId);
            }
            else if (save.Continues.Find(runId) is not null)
            {
                TellWhy(item);
                save.Continues.Forget();
            }
        }
        else if (IsLegacyServerIssuedRunPayload(item.payloadJson))
            ForgetRunInProgress();
        // Done on every path, because the refused payment leaves the local satiety in doubt
        // whatever became of the run.
        await Purse.RefreshSatietyFromCloudAsync(showLoading: false);
    }

    /// <summary>
    /// The same idempotency key goes along on every endpoint. A route in the key takes precedence
    /// over a server-named run, and special modes never look for one.
    /// </summary>
    static Task<WalletSatietyResponse> Ask(
        string key,
        WalletSpendSatietyPayload said,
        bool isSpecialMode,
        bool isServerNamed,
        CancellationToken ct
    )
    {
        // A reward scale of 0 or less is sent as 1, so a payload without a scale pays the plain
        // reward.
        var request = new WalletSpendSatietyRequest
        {
            amount = said.amount,
            selectedCharacterType = said.selectedCharacterType,
            suppressRunIdAssignment = isSpecialMode,
            normalStageIndex = said.normalStageIndex,
            clientRunId = said.clientRunId,
            clientRunSeed = said.clientRunSeed,
            clientKarmaRngSeed = said.clientKarmaRngSeed,
            rewardMultiplier = said.rewardMultiplier,
            rewardScale = said.rewardScale > 0 ? said.rewardScale : 1,
            idempotencyKey = key,
        };
        if (!isSpecialMode && RouteInKey.Read(key) is { } route)
            return PayForRoute(route, request, ct);
        return isServerNamed
            ? BackendClients.Wallet.SpendSatietyCanonicalAsync(request, ct)
            : BackendClients.Wallet.SpendSatietyAsync(request, ct);
    }

    static async Task<WalletSatietyResponse> PayForRoute(
        CampaignStageRoute route,
        WalletSpendSatietyRequest paid,
        CancellationToken ct
    )
    {
        // The route stands for the stage here, so normalStageIndex isn't passed on, and neither is
        // the reward scale.
        CampaignStartRunResponse answer = await BackendClients.Campaign.StartRunAsync(
            new()
            {
                route = route,
                amount = paid.amount,
                selectedCharacterType = paid.selectedCharacterType,
                idempotencyKey = paid.idempotencyKey,
                clientRunId = paid.clientRunId,
                clientRunSeed = paid.clientRunSeed,
                clientKarmaRngSeed = paid.clientKarmaRngSeed,
                rewardMultiplier = paid.rewardMultiplier,
            },
            ct
        );
        return answer.ToWalletSatietyResponse();
    }

    /// <summary>
    /// For a run named here the id must match, while a seed below 1 in the answer counts as not
    /// given. With a local seed of 41, an answer of 0 or 41 passes and 42 doesn't. A server-named
    /// run has no local id to compare, so any id will do.
    /// </summary>
    static bool IsRunOf(WalletSpendSatietyPayload said, WalletSatietyResponse answer, bool isServerNamed)
    {
        if (answer.runId.Length == 0)
            return false;
        if (isServerNamed)
            return true;
        return answer.runId == said.clientRunId
            && (answer.runSeed < 1 || answer.runSeed == said.clientRunSeed)
            && (answer.karmaRngSeed < 1 || answer.karmaRngSeed == said.clientKarmaRngSeed);
    }

    /// <summary>The server names another run, and the player has just begun the one that he paid for.</summary>
    static bool MayTakeOver(WalletSpendSatietyPayload said, WalletSatietyResponse answer)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // All of this must still hold when the answer arrives: same run, same stage, normal mode,
        // and the hero in camp or in the run. Otherwise the server's id would be put on a run that
        // this payment didn't buy.
        return answer.runId.Length > 0
            && said is { normalStageIndex: >= 0, clientRunId.Length: > 0 }
            && save.CurrentGameMode == GameModeType.Normal
            && save.ActiveRun.runId == said.clientRunId
            && save.ActiveRun.normalStageIndex == said.normalStageIndex
            && GameManager.Instance.CurrentState is GameManager.GameState.Camp or GameManager.GameState.InRun;
    }

    /// <summary>
    /// The marker may stand in the message or only in the raw body, so both are searched.
    /// </summary>
    static bool IsStageLocked(BackendApiException refusal) =>
        refusal.Code == "FAILED_PRECONDITION"
        && (refusal.Message + refusal.RawBody).Contains("ERR_NORMAL_STAGE_LOCKED", StringComparison.Ordinal);

    /// <summary>
    /// The server may answer with a different open run, so its id must match as well.
    /// </summary>
    static async Task<bool> IsStillOpen(string runId, CancellationToken ct) =>
        await BackendClients.Save.ValidateContinueAsync(runId, ct) is { ok: true, runInProgress: true } known
        && known.serverRunId == runId;

    /// <summary>
    /// Tells the player why a run ends that he was on, or was asked about. At the title he hasn't been asked yet.
    /// </summary>
    static void TellWhy(QueueItem refused) =>
        PopupCanvasManager.InstanceOrNone?.ShowSystemMessage(
            Refusals.Find(refused.lastError) ?? Refusals.Other,
            SystemMessages.UsualSeconds
        );

    /// <summary>Ends the run in play, since nobody can tell which run was paid for.</summary>
    static void ForgetRunInProgress()
    {
        // A run that hasn't left the camp is not in progress and stays as it is.
        if (SaveLoadDataManager.Instance.ActiveRun is { runInProgress: true } played)
            ForgetRun(played.runId);
    }

    /// <summary>
    /// Works on the active run, and uses runId only for the log. Callers must first make sure that
    /// the id belongs to that run.
    /// </summary>
    static void ForgetRun(string runId)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        Log.Warning($"[DurableOutboundQueue] server rejected the run entry; it is over. runId={UidSuffix(runId)}");
        if (!save.ActiveRun.runInProgress)
        {
            // The hero is still in the camp, and keeps what he has laid there.
            EmptyRun.ForgetIdentity(save.ActiveRun);
            save.Checkpoints.Forget();
            save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
            return;
        }
        GameManager game = GameManager.Instance;
        // The running game is left before its progress is reset below. In the camp or at the title
        // there is nothing to leave.
        if (game.CurrentState is not (GameManager.GameState.Camp or GameManager.GameState.Title))
            game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        save.ResetRunProgress(saveNow: true, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
    }
}
