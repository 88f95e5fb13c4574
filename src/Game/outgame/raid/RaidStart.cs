/*
 * Takes the player from the chosen party and difficulty into a fight. StartSelectedRunAsync
 * gathers the choice in a Wish and goes through the local refusals; Begin then marks the start as
 * under way and runs TryPrepare, which asks the server, and SetOut, which plays the leap and
 * starts the game mode. The telemetry operation in the Wish goes along, so that refusals and
 * failures are reported on the same entry. From SetOut on it is also claimed as pending, and a
 * start that fails after that has to release it.
 */
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The way from the wall to the field. All that can be refused is refused before anything is paid.</summary>
sealed class RaidStart
{
    /// <summary>The keys that a fight costs. Practice costs none.</summary>
    public static int KeyCost => EventModeData.GetCostForMode(GameModeType.BorderBlockade).keyCost;

    /// <summary>
    /// True from the beginning of Begin until its finally block. StartSelectedRunAsync turns down
    /// further calls meanwhile.
    /// </summary>
    public bool IsUnderWay { get; private set; }

    public event Action? Changed;

    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    public async Task StartSelectedRunAsync(BorderBlockadePopupController wall)
    {
        // Nothing is awaited between this check and Mark(true) in Begin, so a second press on the
        // same thread can't slip in between.
        if (IsUnderWay)
            return;
        // The steps below read the choice from here and not from the wall, which may change during
        // the waits. The report begins before the checks, so that they have something to report
        // on.
        var wish = new Wish(
            wall.party.Party.Heroes,
            wall.party.Party.Members,
            wall.Difficulty,
            wall.IsPractice,
            BorderBlockadeEntryTelemetry.BeginEntry(wall.EntryId)
        );
        if (wall.Season is not { } season)
        {
            // Without a code the player sees no message; the log and the telemetry still get the
            // reason.
            Refuse(wish, RtReason.NotReady, "there is no season", code: null);
            return;
        }
        if (Raid.IsSeasonEntryClosed(season))
        {
            BorderBlockadeEntryTelemetry.ReportBlocked(wish.Op, RtReason.Locked);
            wall.CloseSubPopups();
            return;
        }
        GameManager game = GameManager.Instance;
        // The first refusal that fits wins, so the player reads one reason at a time. Practice
        // skips the check for keys.
        if (wish.Heroes.Count == 0)
            Refuse(wish, RtReason.NotReady, "there is no party", "ERR_PARTY_REQUIRED");
        else if (!wall.IsEnterable(wish.Difficulty))
            Refuse(wish, RtReason.Locked, $"{wish.Difficulty} is locked", "BORDER_BLOCKADE_DIFFICULTY_LOCKED");
        else if (wall.Config is null)
            Refuse(wish, RtReason.NotReady, "the season has no file", "ERR_CLIENT_CONFIG_MISSING");
        else if (!wish.IsPractice && !BorderBlockadePopupController.CanPay)
            RefuseForKeys(wish);
        else if (!game.CanStartSpecialModeFromLobby(GameModeType.BorderBlockade, out string failure))
        {
            // Here the game itself words the refusal, so its text is shown instead of one looked
            // up by a code.
            BorderBlockadeEntryTelemetry.ReportBlocked(wish.Op, RtReason.NotReady);
            PopupCanvasManager.Instance.ShowSystemMessage(failure);
        }
        else
            await Begin(wall, season, wish);
    }

    async Task Begin(BorderBlockadePopupController wall, BorderBlockadeSeasonStatus season, Wish wish)
    {
        using var wait = new SlowWait(SlowWait.UsualSeconds);
        Mark(true);
        try
        {
            // When TryPrepare gives false, the player has already been told, so Fail isn't needed.
            // Fail is for exceptions from either step.
            if (await TryPrepare(season, wish))
                await SetOut(wall, wish);
        }
        catch (Exception problem)
        {
            Log.Warning($"[BorderBlockade] nobody could enter: {problem.GetType().Name}: {problem.Message}");
            Fail(problem);
        }
        finally
        {
            // Runs after success, refusal and failure alike. If the mark stayed, no further start
            // would be possible.
            Mark(false);
        }

        void Fail(Exception problem)
        {
            // The wall comes back even if the failure came before it set out. An exception that
            // isn't a BackendApiException has no code, so the message is asked for with null.
            wall.ComeBack();
            BorderBlockadeEntryTelemetry.ReleasePendingEntryOp(wish.Op);
            BorderBlockadeEntryTelemetry.ReportOutcome(
                wish.Op,
                BorderBlockadeEntryTelemetry.ClassifyException(problem)
            );
            RaidWords.ShowEntryFailureMessage((problem as BackendApiException)?.ExactCode);
            Raid.ClearPendingRun();
        }
    }

    /// <summary>False when there is no key or the server refuses, and the player has read so.</summary>
    static async Task<bool> TryPrepare(BorderBlockadeSeasonStatus season, Wish wish)
    {
        Raid.ClearPendingRaidBlessPlacements();
        // What opened the border may have been cleared a moment ago.
        if (!wish.IsPractice)
            await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
        // Checked a second time, because the number of keys may have changed while the queue was
        // being flushed.
        if (!wish.IsPractice && !BorderBlockadePopupController.CanPay)
        {
            RefuseForKeys(wish);
            return false;
        }
        // An exception from here on ends in Begin's catch. A refusal is an ordinary answer whose
        // ok is false, and is handled below.
        ServerAnswer<BorderBlockadeBeginRunResponse> said = await BackendClient.Ask(
            Raid.PrepareRunAsync(season.eventId, wish.Difficulty, wish.Heroes, wish.IsPractice)
        );
        BorderBlockadeBeginRunResponse answer = said.OrFail();
        if (answer.ok)
            return true;
        Log.Warning("[BorderBlockade] the server refuses the fight: " + answer.error);
        BorderBlockadeEntryTelemetry.ReportOutcome(
            wish.Op,
            BorderBlockadeEntryTelemetry.ClassifyPrepareFailure(hasResponse: true, answer.error)
        );
        RaidWords.ShowEntryFailureMessage(answer.error);
        return false;
    }

    /// <summary>Behind the cover that comes then, all popups close.</summary>
    static async Task SetOut(BorderBlockadePopupController wall, Wish wish)
    {
        GameManager game = GameManager.Instance;
        Raid.SetPendingPartyMembers(wish.Members);
        Raid.RequestRaidBlessArrangeAfterDungeonEnter();
        ForgetRefund();
        BorderBlockadeEntryTelemetry.ReportPending(wish.Op, wish.IsPractice);
        // From here the report waits for the run that begins. The exits below that don't lead into
        // a fight must release it, or a later run could end the wrong report.
        BorderBlockadeEntryTelemetry.ClaimPendingEntryOp(wish.Op);
        wall.SetOut();
        // Waits on the game's clock for as long as the heroes leap. The pending run can vanish in
        // this time, hence the check that follows.
        await Task.Delay(TimeSpan.FromSeconds(RaidPartySlot.LeapSeconds), game.Clock);
        // If the account or the channel has changed meanwhile, no fight is pending.
        if (Raid.PendingRun is null)
        {
            // There is no pending run left to clear, and the player gets no message.
            wall.ComeBack();
            BorderBlockadeEntryTelemetry.ReleasePendingEntryOp(wish.Op);
            return;
        }
        bool hasBegun = game.TryStartSpecialModeFromLobby(GameModeType.BorderBlockade, 1, (int)wish.Difficulty, "", 0);
        // Done again after the call, so that a refund noted while the mode was starting is dropped
        // as well.
        ForgetRefund();
        if (hasBegun)
            return;
        wall.ComeBack();
        // The key that was paid waits for the next try.
        Log.Error("[BorderBlockade] the fight was prepared, but the game refuses to begin it");
        BorderBlockadeEntryTelemetry.ReleasePendingEntryOp(wish.Op);
        BorderBlockadeEntryTelemetry.ReportBlocked(wish.Op, RtReason.NotReady);
        RaidWords.ShowEntryFailureMessage(null);
        Raid.ClearPendingRun();
    }

    /// <summary>
    /// Serves both checks for keys, the one before the start and the one after the flush, so that
    /// they log, report and tell the player the same.
    /// </summary>
    static void RefuseForKeys(Wish wish)
    {
        Log.Warning("[BorderBlockade] not entered: there is no key");
        BorderBlockadeEntryTelemetry.ReportKeyShortage(
            wish.Op,
            wish.IsPractice,
            KeyCost,
            BorderBlockadePopupController.OwnedKeys
        );
        RaidWords.ShowEntryFailureMessage(RaidRuns.NoKey);
    }

    /// <param name="code">Of the message that the player reads; null for none.</param>
    static void Refuse(Wish wish, string reason, string why, string? code)
    {
        Log.Warning("[BorderBlockade] not entered: " + why);
        BorderBlockadeEntryTelemetry.ReportBlocked(wish.Op, reason);
        if (code is not null)
            RaidWords.ShowEntryFailureMessage(code);
    }

    /// <summary>No key comes back after a defeat, since the damage is paid for.</summary>
    static void ForgetRefund() => EmptyRun.ForgetRefund(SaveLoadDataManager.Instance.Progress);

    void Mark(bool isUnderWay)
    {
        // Set before the event is raised, so that listeners read the new state.
        IsUnderWay = isUnderWay;
        Changed?.Invoke();
    }

    /// <summary>What the player had chosen when he pressed the button.</summary>
    readonly record struct Wish(
        List<PlayerType> Heroes,
        List<BorderBlockadeService.PartyMember> Members,
        BorderBlockadeDifficulty Difficulty,
        bool IsPractice,
        RtOp? Op
    );
}
