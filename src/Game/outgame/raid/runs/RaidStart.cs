using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Begins the fight that the player has chosen: checks whether he may, pays, and leaves the camp. Each of these steps
/// only returns why it failed, and <see cref="Begin"/> sees to the rest.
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

    /// <summary>Begins the fight, or tells the player why it can't begin.</summary>
    /// <param name="showLeap">
    /// Called with true when the heroes leap off the wall, and with false when they have to stand on it again.
    /// </param>
    public static Task Begin(RaidWish wish, Action<bool> showLeap) =>
        Flow.Alone(async () =>
        {
            RtOp? entry = BorderBlockadeEntryTelemetry.BeginEntry(wish.EntryId);
            if (await TryBegin(wish, entry, showLeap) is not { } refusal)
                return true;
            showLeap(false);
            // If a key was paid, it isn't lost: the next fight uses the attempt.
            Raid.ClearPendingRun();
            BorderBlockadeEntryTelemetry.ReleasePendingEntryOp(entry);
            refusal.Report(entry);
            Log.Warning("[BorderBlockade] nobody could enter: " + refusal.Why);
            if (refusal.Sentence is { } sentence)
                SystemMessages.Refuse(sentence);
            return false;
        });

    static async Task<Refusal?> TryBegin(RaidWish wish, RtOp? entry, Action<bool> showLeap)
    {
        using var wait = new SlowWait(SlowWait.UsualSeconds);
        try
        {
            return Check(wish) ?? await Pay(wish) ?? await SetOut(wish, entry, showLeap);
        }
        catch (Exception problem)
        {
            return new(
                $"{problem.GetType().Name}: {problem.Message}",
                problem is BackendCallException && !wish.IsPractice
                    ? Refusals.Unanswered
                    : SentenceOf((problem as BackendApiException)?.ExactCode),
                op =>
                    BorderBlockadeEntryTelemetry.ReportOutcome(
                        op,
                        BorderBlockadeEntryTelemetry.ClassifyException(problem)
                    )
            );
        }
    }

    /// <summary>
    /// Much may have changed while the button was shown. The party and the season's file are looked at by
    /// <see cref="RaidRuns.Prepare(RaidWish)"/>.
    /// </summary>
    static Refusal? Check(RaidWish wish)
    {
        // Without a sentence, since the window closes with its season.
        if (wish.Season is not { } season)
            return Blocked(RtReason.NotReady, "there is no season", sentence: null);
        if (Raid.IsSeasonEntryClosed(season))
            return Blocked(RtReason.Locked, "the season is over", sentence: null);
        if (!IsOpen(wish.Difficulty))
            return Blocked(RtReason.Locked, $"{wish.Difficulty} is locked", SentenceOf(RaidRefusals.DifficultyLocked));
        if (!CanPay(wish.IsPractice))
            return WithoutKey(wish);
        return GameManager.Instance.CanStartSpecialModeFromLobby(GameModeType.BorderBlockade, out string failure)
            ? null
            : Blocked(RtReason.NotReady, failure, failure);
    }

    static async Task<Refusal?> Pay(RaidWish wish)
    {
        // The server may not know yet of the victory that unlocked the border.
        if (!wish.IsPractice)
            await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
        if (!CanPay(wish.IsPractice))
            return WithoutKey(wish);
        ServerAnswer<BorderBlockadeBeginRunResponse> said = await BackendClient.Ask(Raid.Runs.Prepare(wish));
        BorderBlockadeBeginRunResponse answer = said.OrFail();
        return answer.ok ? null : Refused(answer.error);
    }

    /// <summary>Lets the heroes leap off the wall and begins the fight that was prepared.</summary>
    static async Task<Refusal?> SetOut(RaidWish wish, RtOp? entry, Action<bool> showLeap)
    {
        GameManager game = GameManager.Instance;
        BorderBlockadeEntryTelemetry.ReportPending(entry, wish.IsPractice);
        BorderBlockadeEntryTelemetry.ClaimPendingEntryOp(entry);
        showLeap(true);
        await Task.Delay(TimeSpan.FromSeconds(RaidPartySlot.LeapSeconds), game.Clock);
        // Another account or channel has no part in this fight.
        if (Raid.PendingRun is null)
            return Refused(RaidRefusals.ChannelChanged);
        bool hasBegun = game.TryStartSpecialModeFromLobby(GameModeType.BorderBlockade, 1, (int)wish.Difficulty, "", 0);
        // Unlike in other modes, a defeat doesn't give the key back, since its damage is rewarded.
        EmptyRun.ForgetRefund(SaveLoadDataManager.Instance.Progress);
        return hasBegun ? null : Blocked(RtReason.NotReady, "the game refuses a fight that was paid", SentenceOf(null));
    }

    static Refusal WithoutKey(RaidWish wish) =>
        new("there is no key", SentenceOf(RaidRefusals.NoKey), op =>
            BorderBlockadeEntryTelemetry.ReportKeyShortage(op, wish.IsPractice, Price.Amount, Price.Owned)
        );

    /// <param name="reason">For the telemetry.</param>
    static Refusal Blocked(string reason, string why, string? sentence) =>
        new(why, sentence, op => BorderBlockadeEntryTelemetry.ReportBlocked(op, reason));

    /// <param name="code">What the server or <see cref="RaidRuns.Prepare(RaidWish)"/> says.</param>
    static Refusal Refused(string code) =>
        new(code, SentenceOf(code), op =>
            BorderBlockadeEntryTelemetry.ReportOutcome(
                op,
                BorderBlockadeEntryTelemetry.ClassifyPrepareFailure(hasResponse: true, code)
            )
        );

    /// <param name="code">As for <see cref="Refused"/>; null if nobody knows.</param>
    static string SentenceOf(string? code) =>
        code switch
        {
            null => Refusals.Failed,
            RaidRefusals.NoKey => Price.ShortageOf(ItemIDType.DimensionKey),
            RaidRefusals.StageLocked => ModeUnlocks.Condition(GameModeType.BorderBlockade),
            _ => Refusals.Find(code) ?? "UI_EventEntryTemporarilyUnavailable_Info",
        };

    /// <param name="Why">For the log.</param>
    /// <param name="Sentence">What the player reads, or its key; null for nothing.</param>
    /// <param name="Report">Tells the telemetry.</param>
    sealed record Refusal(string Why, string? Sentence, Action<RtOp?> Report);
}
