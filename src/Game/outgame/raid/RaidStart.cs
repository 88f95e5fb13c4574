using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>The way from the wall to the field. All that can be refused is refused before anything is paid.</summary>
sealed class RaidStart
{
    const int KeyCost = 1;

    public bool IsUnderWay { get; private set; }

    public event Action? Changed;

    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    public async Task StartSelectedRunAsync(BorderBlockadePopupController wall)
    {
        if (IsUnderWay)
            return;
        (List<PlayerType> party, List<BorderBlockadeService.PartyMember> members) = (
            wall.party.Party.Heroes,
            wall.party.Party.Members
        );
        (BorderBlockadeDifficulty difficulty, bool practice) = (wall.Difficulty, wall.IsPractice);
        RtOp? op = BorderBlockadeEntryTelemetry.BeginEntry(wall.EntryId);
        if (wall.Season is not { } season)
        {
            Refuse(op, RtReason.NotReady, "시즌 없음", null);
            return;
        }
        if (Raid.IsSeasonEntryClosed(season))
        {
            BorderBlockadeEntryTelemetry.ReportBlocked(op, RtReason.Locked);
            wall.CloseSubPopups();
            return;
        }
        GameManager game = GameManager.Instance;
        if (party.Count is < 1 or > RaidParty.Places)
            Refuse(
                op,
                RtReason.NotReady,
                $"파티 {party.Count}/3 — 출전 영웅을 1명 이상 선택해주세요.",
                "ERR_PARTY_REQUIRED"
            );
        else if (!wall.IsEnterable(difficulty))
            Refuse(op, RtReason.Locked, $"난이도 {difficulty} 잠금", "BORDER_BLOCKADE_DIFFICULTY_LOCKED");
        else if (wall.Config is null)
            Refuse(op, RtReason.NotReady, "시즌 config 없음", "ERR_CLIENT_CONFIG_MISSING");
        else if (!practice && !BorderBlockadePopupController.CanPay)
            RefuseForKeys(op, practice);
        else if (!game.CanStartSpecialModeFromLobby(GameModeType.BorderBlockade, out string failure))
        {
            BorderBlockadeEntryTelemetry.ReportBlocked(op, RtReason.NotReady);
            PopupCanvasManager.Instance.ShowSystemMessage(failure);
        }
        else
            await Begin(wall, season, difficulty, party, members, practice, op);
    }

    async Task Begin(
        BorderBlockadePopupController wall,
        BorderBlockadeSeasonStatus season,
        BorderBlockadeDifficulty difficulty,
        List<PlayerType> party,
        List<BorderBlockadeService.PartyMember> members,
        bool practice,
        RtOp? op
    )
    {
        GameManager game = GameManager.Instance;
        using var wait = new SlowWait(0.35f);
        bool hasBegun = false;
        Mark(true);
        try
        {
            Raid.ClearPendingRaidBlessPlacements();
            // What opened the border may have been cleared a moment ago.
            if (!practice)
                await DurableOutboundQueue.FinishFlushAsync(DurableOutboundQueue.BorderBlockadeAuthenticatedUid());
            if (!practice && !BorderBlockadePopupController.CanPay)
            {
                RefuseForKeys(op, practice);
                return;
            }
            ServerAnswer<BorderBlockadeBeginRunResponse> said = await BackendClient.Ask(
                Raid.PrepareRunAsync(season.eventId, difficulty, party, practice)
            );
            if (said.Problem is { } silence)
            {
                Fail(silence);
                return;
            }
            BorderBlockadeBeginRunResponse answer = said.OrFail();
            if (!answer.ok)
            {
                Log.Warning("[BorderBlockade] 입장 준비 실패: " + answer.error);
                BorderBlockadeEntryTelemetry.ReportOutcome(
                    op,
                    BorderBlockadeEntryTelemetry.ClassifyPrepareFailure(hasResponse: true, answer.error)
                );
                RaidWords.ShowEntryFailureMessage(answer.error);
                return;
            }
            Raid.SetPendingPartyMembers(members);
            Raid.RequestRaidBlessArrangeAfterDungeonEnter();
            ForgetRefund();
            BorderBlockadeEntryTelemetry.ReportPending(op, practice);
            bool isClaimed = BorderBlockadeEntryTelemetry.ClaimPendingEntryOp(op);
            wall.SetOut();
            for (double end = game.Clock.RealTime + RaidPartySlot.LeapSeconds; !game.Clock.IsRealOver(end); )
                await Task.Yield();
            // Somebody else may play by now.
            if (Raid.PendingRun is null)
                return;
            hasBegun = game.TryStartSpecialModeFromLobby(GameModeType.BorderBlockade, 1, (int)difficulty, "", 0);
            ForgetRefund();
            // Behind the cover that comes now, all popups close.
            if (hasBegun)
                return;
            wall.ComeBack();
            // What was paid waits for the next try.
            Log.Error("[BorderBlockade] GameManager 특수모드 시작이 거절되었습니다.");
            if (isClaimed)
                BorderBlockadeEntryTelemetry.ReleasePendingEntryOp(op);
            BorderBlockadeEntryTelemetry.ReportBlocked(op, RtReason.NotReady);
            RaidWords.ShowEntryFailureMessage("");
            Raid.ClearPendingRun();
        }
        catch (Exception problem)
        {
            Log.Warning($"[BorderBlockade] 입장 처리 예외: {problem.GetType().Name}: {problem.Message}");
            // The fight goes on, whatever failed behind it.
            if (!hasBegun)
                Fail(problem);
        }
        finally
        {
            Mark(false);
        }

        void Fail(Exception problem)
        {
            wall.ComeBack();
            BorderBlockadeEntryTelemetry.ReleasePendingEntryOp(op);
            BorderBlockadeEntryTelemetry.ReportOutcome(op, BorderBlockadeEntryTelemetry.ClassifyException(problem));
            RaidWords.ShowEntryFailureMessage(
                problem is BackendApiException refusal
                    ? refusal.DetailCode.Length > 0
                        ? refusal.DetailCode
                        : refusal.Code
                    : null
            );
            Raid.ClearPendingRun();
        }
    }

    static void RefuseForKeys(RtOp? op, bool practice)
    {
        Log.Warning("[BorderBlockade] 입장 거부: 차원열쇠 부족 (연습모드 아님)");
        BorderBlockadeEntryTelemetry.ReportKeyShortage(op, practice, KeyCost, BorderBlockadePopupController.OwnedKeys);
        RaidWords.ShowEntryFailureMessage("NOT_ENOUGH_DIMENSION_KEY");
    }

    /// <param name="code">Of the message that the player reads; null for none.</param>
    static void Refuse(RtOp? op, string reason, string why, string? code)
    {
        Log.Warning("[BorderBlockade] 입장 거부: " + why);
        BorderBlockadeEntryTelemetry.ReportBlocked(op, reason);
        if (code is not null)
            RaidWords.ShowEntryFailureMessage(code);
    }

    /// <summary>A defeat gives no key back: it is paid for by its damage.</summary>
    static void ForgetRefund()
    {
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        (
            progress.pendingEventRefundMode,
            progress.pendingEventRefundKeyType,
            progress.pendingEventRefundAttemptId,
            progress.pendingEventRefundKeyAmount
        ) = (GameModeType.Normal, "", "", 0);
    }

    void Mark(bool isUnderWay)
    {
        IsUnderWay = isUnderWay;
        Changed?.Invoke();
    }
}
