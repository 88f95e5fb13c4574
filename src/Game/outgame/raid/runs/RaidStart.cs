using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Starts a fight from the window of the border: checks everything that the game itself can check, pays, and leaves the
/// camp.
/// </summary>
static class RaidStart
{
    /// <summary>What a fight costs. Practice costs nothing.</summary>
    public static Price Price =>
        new(ItemIDType.DimensionKey, EventModeData.GetCostForMode(GameModeType.BorderBlockade).keyCost);

    /// <summary>Whether the player has the keys for another fight.</summary>
    public static bool HasKeys => Price.IsPayable;

    static ModeEntryFlow Flow => Game.Own<ModeEntryFlow>();
    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    /// <summary>Whether the player can pay: with keys, or with an attempt that was paid but never fought.</summary>
    public static bool CanPay(bool isPractice) => isPractice || HasKeys || RaidPayment.IsAttemptWaiting;

    /// <summary>Whether the player's victories have opened that difficulty. None is while there is no season.</summary>
    public static bool IsOpen(BorderBlockadeDifficulty difficulty) =>
        (int)difficulty <= (Raid.CurrentSeason?.nextEnterableDifficulty ?? 0);

    /// <summary>
    /// Begins the fight, or refuses, since much may have changed while the button was shown. The party and the season's
    /// file are looked at by <see cref="RaidRuns.Prepare"/>.
    /// </summary>
    public static async Task StartSelectedRunAsync(BorderBlockadePopupController wall)
    {
        if (Flow.IsUnderWay)
            return;
        var wish = new Wish(
            wall.party.Party.Heroes,
            wall.party.Party.Members,
            wall.Difficulty,
            wall.IsPractice,
            BorderBlockadeEntryTelemetry.BeginEntry(wall.EntryId)
        );
        if (wall.Season is not { } season)
        {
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
        if (!IsOpen(wish.Difficulty))
            Refuse(wish, RtReason.Locked, $"{wish.Difficulty} is locked", RaidRefusals.DifficultyLocked);
        else if (!CanPay(wish.IsPractice))
            RefuseForKeys(wish);
        else if (!game.CanStartSpecialModeFromLobby(GameModeType.BorderBlockade, out string failure))
        {
            BorderBlockadeEntryTelemetry.ReportBlocked(wish.Op, RtReason.NotReady);
            SystemMessages.Refuse(failure);
        }
        else
            await Flow.Alone(() => Begin(wall, season, wish));
    }

    static async Task<bool> Begin(BorderBlockadePopupController wall, BorderBlockadeSeasonStatus season, Wish wish)
    {
        using var wait = new SlowWait(SlowWait.UsualSeconds);
        try
        {
            return await TryPrepare(season, wish) && await SetOut(wall, wish);
        }
        catch (Exception problem)
        {
            Log.Warning($"[BorderBlockade] nobody could enter: {problem.GetType().Name}: {problem.Message}");
            wall.ComeBack();
            BorderBlockadeEntryTelemetry.ReleasePendingEntryOp(wish.Op);
            BorderBlockadeEntryTelemetry.ReportOutcome(
                wish.Op,
                BorderBlockadeEntryTelemetry.ClassifyException(problem)
            );
            ShowEntryFailureMessage((problem as BackendApiException)?.ExactCode);
            Raid.ClearPendingRun();
            return false;
        }
    }

    /// <summary>
    /// Pays for the fight. False if the player has no key or the server refuses, which he has been told.
    /// </summary>
    static async Task<bool> TryPrepare(BorderBlockadeSeasonStatus season, Wish wish)
    {
        Raid.ClearPendingRaidBlessPlacements();
        // The server may not know yet of the victory that unlocked the border.
        if (!wish.IsPractice)
            await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
        if (!CanPay(wish.IsPractice))
        {
            RefuseForKeys(wish);
            return false;
        }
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
        ShowEntryFailureMessage(answer.error);
        return false;
    }

    /// <summary>Lets the heroes leap off the wall and begins the fight that was prepared.</summary>
    static async Task<bool> SetOut(BorderBlockadePopupController wall, Wish wish)
    {
        GameManager game = GameManager.Instance;
        Raid.SetPendingPartyMembers(wish.Members);
        Raid.RequestRaidBlessArrangeAfterDungeonEnter();
        BorderBlockadeEntryTelemetry.ReportPending(wish.Op, wish.IsPractice);
        BorderBlockadeEntryTelemetry.ClaimPendingEntryOp(wish.Op);
        wall.SetOut();
        await Task.Delay(TimeSpan.FromSeconds(RaidPartySlot.LeapSeconds), game.Clock);
        // If the account or the channel has changed meanwhile, no fight is pending.
        if (Raid.PendingRun is null)
        {
            wall.ComeBack();
            BorderBlockadeEntryTelemetry.ReleasePendingEntryOp(wish.Op);
            return false;
        }
        bool hasBegun = game.TryStartSpecialModeFromLobby(GameModeType.BorderBlockade, 1, (int)wish.Difficulty, "", 0);
        // Unlike in other modes, a defeat doesn't give the key back, since its damage is rewarded.
        EmptyRun.ForgetRefund(SaveLoadDataManager.Instance.Progress);
        if (hasBegun)
            return true;
        wall.ComeBack();
        // The key isn't lost: the next fight uses the attempt that was paid.
        Log.Error("[BorderBlockade] the fight was prepared, but the game refuses to begin it");
        BorderBlockadeEntryTelemetry.ReleasePendingEntryOp(wish.Op);
        BorderBlockadeEntryTelemetry.ReportBlocked(wish.Op, RtReason.NotReady);
        ShowEntryFailureMessage(null);
        Raid.ClearPendingRun();
        return false;
    }

    static void RefuseForKeys(Wish wish)
    {
        Log.Warning("[BorderBlockade] not entered: there is no key");
        BorderBlockadeEntryTelemetry.ReportKeyShortage(wish.Op, wish.IsPractice, Price.Amount, Price.Owned);
        ShowEntryFailureMessage(RaidRefusals.NoKey);
    }

    /// <param name="reason">For the telemetry.</param>
    /// <param name="why">For the log.</param>
    /// <param name="code">Chooses the message to the player; null for none.</param>
    static void Refuse(Wish wish, string reason, string why, string? code)
    {
        Log.Warning("[BorderBlockade] not entered: " + why);
        BorderBlockadeEntryTelemetry.ReportBlocked(wish.Op, reason);
        if (code is not null)
            ShowEntryFailureMessage(code);
    }

    /// <summary>Tells the player why the fight couldn't begin.</summary>
    /// <param name="code">What the server or <see cref="RaidRuns.Prepare"/> says; null if nobody knows.</param>
    static void ShowEntryFailureMessage(string? code) =>
        SystemMessages.Refuse(
            code switch
            {
                null => Refusals.Failed,
                RaidRefusals.NoKey => Price.ShortageOf(ItemIDType.DimensionKey),
                RaidRefusals.StageLocked => ModeUnlocks.Condition(GameModeType.BorderBlockade),
                _ => Refusals.Find(code) ?? "UI_EventEntryTemporarilyUnavailable_Info",
            }
        );

    /// <summary>What the player had chosen when he pressed the button.</summary>
    readonly record struct Wish(
        List<PlayerType> Heroes,
        List<BorderBlockadeService.PartyMember> Members,
        BorderBlockadeDifficulty Difficulty,
        bool IsPractice,
        RtOp? Op
    );
}
