using Engine;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;
using Payload = OutGame.Backend.DurableOutboundQueue.WalletSpendSatietyPayload;

/// <summary>
/// Tells the server of the satiety that was paid for a run or for a special mode. The player doesn't wait for the
/// answer: he may be in the middle of the run by then, or even have finished it. If the server refuses, it becomes a
/// <see cref="RefusedRun"/>.
/// </summary>
sealed class RunPaymentMessage : MessageWith<Payload>
{
    /// <summary>The player may be deep in the run by now, and everything in it depends on this.</summary>
    public override bool IsNeverGivenUp => true;
    public override bool BeginsRun => true;

    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    public static bool IsKeyOfSpecialMode(string key) =>
        key.StartsWith("spendSatietyLocal:event_mode_entry:", StringComparison.Ordinal);

    /// <summary>Whether an older release has paid for a run that the server should name.</summary>
    public static bool IsOfOlderRelease(string payloadJson)
    {
        try
        {
            return Game.Own<WireJson>().Read<Payload>(payloadJson)
                is {
                    suppressRunIdAssignment: false,
                    clientRunSessionVersion: <= 0,
                    clientRunId: "",
                    clientRunSeed: <= 0,
                    clientKarmaRngSeed: <= 0
                };
        }
        catch (FormatException)
        {
            return false;
        }
    }

    public override (string What, int Amount)? ChangeOf(QueueItem item) =>
        item.Payload<Payload>() is { } said ? (UntoldChanges.Satiety, -said.amount) : null;

    /// <summary>Empty for a special mode.</summary>
    public override string? RunOf(QueueItem item) => item.Payload<Payload>()?.clientRunId;

    /// <summary>The run that was paid for ends.</summary>
    public override Task Undo(QueueItem item)
    {
        if (RunOf(item) is { Length: > 0 } runId)
            RefusedRun.End(runId, item);
        else if (IsOfOlderRelease(item.payloadJson))
            RefusedRun.EndPresent();
        return Purse.Stamina.Read();
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        PaidFor paidFor = ReadPurpose(item, said);
        if (paidFor == PaidFor.Unknown)
        {
            Log.Warning(
                "[queue] corrupt client-issued wallet spend payload; refusing to invent a new "
                    + $"session. version={said.clientRunSessionVersion} runIdMissing={said.clientRunId.Length == 0} "
                    + $"runSeed={said.clientRunSeed} karmaSeed={said.clientKarmaRngSeed}"
            );
            return ExecuteResult.Rejected;
        }
        (WalletSatietyResponse answer, ReadTicket asked) = await Hear(Ask(item, said, paidFor, ct));
        if (answer is { ok: false, error: "" })
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        OpenedRun opened = await FindRun(said, answer, paidFor, ct);
        if (opened == OpenedRun.Refused)
        {
            Log.Warning(
                $"[queue] wallet spend rejected. error={answer.error} paidFor={paidFor} "
                    + $"client={UidSuffix(said.clientRunId)} server={UidSuffix(answer.runId)}"
            );
            item.lastError = answer.error;
        }
        if (opened == OpenedRun.Ended)
            RefusedRun.EndPresent();
        if (opened is OpenedRun.AsPaid or OpenedRun.OfServer)
            Purse.Runs.Take(answer, asked, isOfServer: opened == OpenedRun.OfServer);
        else
            Purse.Stamina.TakeChange(answer, asked);
        return opened == OpenedRun.Refused ? ExecuteResult.Rejected : ExecuteResult.Success;
    }

    /// <summary>A stage that the server doesn't open will stay closed, since it knows of all clears by now.</summary>
    protected override bool IsForGood(BackendApiException refusal) =>
        !refusal.IsFeatureDisabledError && (base.IsForGood(refusal) || IsStageLocked(refusal));

    static PaidFor ReadPurpose(QueueItem item, Payload said)
    {
        if (said.suppressRunIdAssignment || IsKeyOfSpecialMode(item.idempotencyKey))
            return PaidFor.SpecialMode;
        if (IsOfOlderRelease(item.payloadJson))
            return PaidFor.ServersRun;
        return said is { clientRunId.Length: > 0, clientRunSeed: > 0, clientKarmaRngSeed: > 0 }
            ? PaidFor.OwnRun
            : PaidFor.Unknown;
    }

    static Task<WalletSatietyResponse> Ask(QueueItem item, Payload said, PaidFor paidFor, CancellationToken ct)
    {
        bool isSpecialMode = paidFor == PaidFor.SpecialMode;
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
            idempotencyKey = item.idempotencyKey,
            secondsAgo = item.SecondsAgo(),
        };
        if (!isSpecialMode && RouteInKey.StageOf(said.route, item.idempotencyKey) is { } route)
            return PayForRoute(route, request, ct);
        return paidFor == PaidFor.ServersRun
            ? BackendClients.Wallet.SpendSatietyCanonicalAsync(request, ct)
            : BackendClients.Wallet.SpendSatietyAsync(request, ct);
    }

    static async Task<WalletSatietyResponse> PayForRoute(
        CampaignStageRoute route,
        WalletSpendSatietyRequest paid,
        CancellationToken ct
    )
    {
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
                secondsAgo = paid.secondsAgo,
            },
            ct
        );
        return answer.ToWalletSatietyResponse();
    }

    /// <summary>Which run the server has opened for the payment.</summary>
    static async Task<OpenedRun> FindRun(
        Payload said,
        WalletSatietyResponse answer,
        PaidFor paidFor,
        CancellationToken ct
    )
    {
        if (!answer.ok)
            return OpenedRun.Refused;
        if (paidFor == PaidFor.SpecialMode)
            return OpenedRun.None;
        if (answer.runId.Length == 0)
            return OpenedRun.Refused;
        if (paidFor == PaidFor.OwnRun)
        {
            if (IsPaidRun(said, answer))
                return OpenedRun.AsPaid;
            // It is another one. If it isn't too late, that one is played.
            if (!CanReplaceRun(said))
                return OpenedRun.Refused;
        }
        // A repeated answer may name a run that has ended since.
        return answer.idempotent && !await IsStillOpen(answer.runId, ct) ? OpenedRun.Ended : OpenedRun.OfServer;
    }

    static bool IsPaidRun(Payload said, WalletSatietyResponse answer) =>
        answer.runId == said.clientRunId
        && (answer.runSeed < 1 || answer.runSeed == said.clientRunSeed)
        && (answer.karmaRngSeed < 1 || answer.karmaRngSeed == said.clientKarmaRngSeed);

    /// <summary>
    /// Whether the run that was paid for is still the present one, so that it can go on with the server's id and seeds.
    /// </summary>
    static bool CanReplaceRun(Payload said)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        return said is { normalStageIndex: >= 0, clientRunId.Length: > 0 }
            && save.CurrentGameMode == GameModeType.Normal
            && save.ActiveRun.runId == said.clientRunId
            && save.ActiveRun.normalStageIndex == said.normalStageIndex
            && GameManager.Instance.CurrentState is GameManager.GameState.Camp or GameManager.GameState.InRun;
    }

    static bool IsStageLocked(BackendApiException refusal) =>
        refusal.Code == "FAILED_PRECONDITION"
        && refusal.RawBody.Contains("ERR_NORMAL_STAGE_LOCKED", StringComparison.Ordinal);

    static async Task<bool> IsStillOpen(string runId, CancellationToken ct) =>
        await BackendClients.Save.ValidateContinueAsync(runId, ct) is { ok: true, runInProgress: true } known
        && known.serverRunId == runId;

    /// <summary>What the satiety was paid for.</summary>
    enum PaidFor
    {
        /// <summary>The payload is damaged, and doesn't tell.</summary>
        Unknown,
        SpecialMode,

        /// <summary>A run to which this device has given its id and its seeds.</summary>
        OwnRun,

        /// <summary>A run that an older release has begun. The server gives it its id and its seeds.</summary>
        ServersRun,
    }

    enum OpenedRun
    {
        /// <summary>A special mode is no run.</summary>
        None,

        /// <summary>The payment wasn't accepted, or not for the run that is played.</summary>
        Refused,

        /// <summary>The run to which this device has given its id and its seeds.</summary>
        AsPaid,

        /// <summary>A run to which the server has given them.</summary>
        OfServer,

        /// <summary>The same, but it has ended since.</summary>
        Ended,
    }
}
