using System.Collections;
using Audio.BGM;
using Engine;
using OutGame.Analytics;
using OutGame.Boot;
using OutGame.IAP;

/// <summary>
/// Ends a run with a victory or a defeat. <see cref="Win"/>, <see cref="Lose"/> and <see cref="GiveUp"/> may all be
/// called at nearly the same time, and only the first one counts. Then the run is paid, its result is shown, and the
/// save forgets it, all in one step. Special modes end by <see cref="ModeVictory"/> and <see cref="ModeDefeat"/>
/// instead.
/// </summary>
public sealed class RunEnd(GameManager game)
{
    public const float SecondsToFall = 1;

    /// <summary>Whether the run has been won or lost. Cleared when the next stage begins.</summary>
    bool _isDecided;

    /// <summary>The player's first defeat. His way into the camp takes more time then.</summary>
    bool _isFirstDefeat;

    /// <summary>The run ends because the player wants it.</summary>
    public bool IsGivenUp { get; private set; }

    public void Forget()
    {
        _isDecided = false;
        IsGivenUp = false;
        _isFirstDefeat = false;
        game.Victory.Forget();
        game.Defeat.Forget();
    }

    public void Win()
    {
        if (game.Mode is not { } mode)
            TryEnd("victory", Co_Win());
        else if (!mode.TryGoOn())
            game.Victory.TryTake();
    }

    public void Lose()
    {
        if (TryLeaveEndless())
            return;
        bool isPlayed = game.CurrentState is GameManager.GameState.InRun or GameManager.GameState.Tutorial;
        if (isPlayed)
            TryEnd("defeat", Co_Lose());
    }

    /// <summary>The hero falls at once, and nobody asks whether he rises again.</summary>
    public void GiveUp()
    {
        if (TryLeaveEndless())
            return;
        if (game.Mode is not null)
            game.Defeat.GiveUp();
        else if (game.CurrentState is not (GameManager.GameState.InRun or GameManager.GameState.Tutorial))
            game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        else
        {
            // A hero who was beaten before the player gives up stays beaten.
            IsGivenUp |= !_isDecided;
            if (game.ActivePlayer is { } hero)
                hero.ForceKill();
            else
                Lose();
        }
    }

    /// <summary>A mode that nobody wins or loses is only left, also by a hero who has fallen.</summary>
    bool TryLeaveEndless()
    {
        if (game.Mode is not { IsEndless: true })
            return false;
        game.RequestExitSpecialModeToCampImmediate();
        return true;
    }

    /// <summary>
    /// False when the run has ended before. Two blows may kill at once, or the player gives up while his hero falls.
    /// </summary>
    /// <param name="end">Settles the run and shows its result, which leads home.</param>
    internal bool TryEnd(string what, IEnumerator end, bool isGivenUp = false)
    {
        if (game.Mode is { IsEndless: true })
            return false;
        if (_isDecided)
        {
            Log.Warning($"[run] a {what} comes too late: the run has ended before");
            return false;
        }
        _isDecided = true;
        IsGivenUp |= isGivenUp;
        game.Run(Co_End(end));
        return true;
    }

    /// <summary>Play waits from here on until the hero is home.</summary>
    IEnumerator Co_End(IEnumerator end)
    {
        using var way = new Passage(game);
        yield return Routine.Guarded(end, problem =>
        {
            Log.Error("[run] its end has failed", problem);
            if (!TransitionCanvasManager.Instance.Results.IsShown)
                GoHomeWithoutResult();
        });
        // The way home takes over.
        while (way.IsUnderWay)
            yield return null;
    }

    void GoHomeWithoutResult()
    {
        if (game is { Mode: null, CurrentState: GameManager.GameState.InRun })
        {
            // He can still spend his karma at Hazel's.
            LastRun.Forget();
            Close(isVictory: false);
            game.Waking.ComeFromResult(
                TransitionCanvasManager.Instance,
                hasFallen: game.ActivePlayer is { IsDie: true },
                _isFirstDefeat
            );
            return;
        }
        game.Mode?.Forget();
        game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
    }

    IEnumerator Co_Win()
    {
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        Settle(isVictory: true);
        yield break;
    }

    IEnumerator Co_Lose()
    {
        _isFirstDefeat = game.ShouldTriggerCampReturnTutorial();
        if (_isFirstDefeat)
            game.LessonRecords.Finish(TaughtLesson.Defeat);
        if (game.ActivePlayer is { } hero)
            yield return hero.Co_ShowLastBlow();
        yield return Wait.RealSeconds(SecondsToFall);
        // The player may have paused just then, and the result would hide his settings.
        while (game.onPopupOpen)
            yield return null;
        // The boss may also have burnt to death meanwhile.
        if (!IsGivenUp && !game.Defeat.IsTimeOver && game.FinalFloor is { IsHere: true, IsBossBeaten: true })
        {
            Forget();
            Win();
        }
        else if (game.Mode is { } mode)
            yield return game.Defeat.Co_Fall(mode);
        else
            Settle(isVictory: false);
    }

    void Settle(bool isVictory)
    {
        RunEvents.TellEnd(isVictory, IsGivenUp);
        LastRun.Remember(isVictory, IsGivenUp);
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        StageManager stages = StageManager.Instance;
        RunOutcome run = RunOutcome.Capture(save, stages, isVictory);
        List<RewardPopup.RewardItemData> rewards = RunRewards.Build(run);
        List<RewardPopup.RewardItemData> shown = [.. rewards, .. RunRewards.OfFirstClear(run, stages)];
        TellOffers(save, run);
        if (game.Counts)
            Count(save, stages, run);
        Payment payment = Pay(run, rewards, save.ActiveRun.stageBossDefeated);
        // The result reads the run's time at once, so the run is closed only afterwards.
        Show(run, shown, payment);
        Close(isVictory);
        // Notices of the server may end the game, so they wait until the run is paid and saved.
        game.Run(StartupGateRuntimeMonitor.Co_CheckAtSafePoint(isVictory ? "gateway_stage_clear" : "gateway_defeat"));
    }

    /// <summary>Tells the server of the run. What it doesn't pay is given here.</summary>
    static Payment Pay(RunOutcome run, List<RewardPopup.RewardItemData> rewards, bool isBossDefeated)
    {
        // What the server is asked to pay is never given here as well, even if its answer gets lost.
        int claimed = RunEndMessages.IsPaidByServer(run) ? rewards.Sum(static reward => reward.amount) : 0;
        Task<RunVerdict>? verdict = Tell();
        Task<bool> given = claimed > 0 ? Task.FromResult(true) : RunRewards.Grant(run, rewards);
        // Sent after the claim, since the player waits for the claim's answer.
        RunSettlement.Begin(run.IsVictory ? "clear" : "death");
        return new(verdict, Tell, given);

        Task<RunVerdict>? Tell() => RunEndMessages.Leave(run, isBossDefeated, claimed);
    }

    void Show(RunOutcome run, List<RewardPopup.RewardItemData> shown, Payment payment)
    {
        // Otherwise the music for low health would play on into the next run.
        Bgm.Raise(BgmEvent.HpRecovered);
        Bgm.Raise(run.IsVictory ? BgmEvent.StageCleared : BgmEvent.PlayerDefeated);
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        var result = new RunResult(run.IsVictory, [.. shown]);
        Func<Action<ShownResult>, IEnumerator>? underCover = null;
        if (payment.Verdict is { } verdict && RunEndMessages.IsServerThere)
            underCover = show =>
                new RunConfirmation(game, run, shown, Leave).Co_Hear(verdict, payment.TellAgain, () =>
                    show(result with { Rewards = shown })
                );
        covers.Results.Show(
            result,
            onConfirm: Leave,
            after: () => TellRefused(game, payment.Given),
            underCover: underCover
        );

        void Leave() => game.Waking.ComeFromResult(covers, hasFallen: !run.IsVictory, isSlow: _isFirstDefeat);
    }

    void Count(SaveLoadDataManager save, StageManager stages, RunOutcome run)
    {
        if (!run.IsVictory)
        {
            save.Server.deathCount++;
            // He is paid for his own floor, too, once its door is open.
            if (run.Floors > save.CurrentFloorInStage)
                save.BestFloors.RecordRun();
            return;
        }
        // A player who wins before his first defeat has to learn the way home, too.
        if (game.ShouldTriggerCampReturnTutorial())
            game.LessonRecords.Finish(TaughtLesson.Defeat);
        ReportProgress(save, stages, run);
        KeepClear(save, stages, run);
    }

    /// <summary>
    /// Ends the run in the step that has paid for it, or a game that is closed now would go on to a second reward.
    /// </summary>
    internal void Close(bool isVictory)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        game.PlayClock.Fold();
        KarmaManager.Instance.Gauge.Keep();
        EmptyRun.ForgetIdentity(save.ActiveRun);
        if (isVictory)
            save.ActiveRun.campaignRoute = null;
        save.Checkpoints.Forget();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    void TellOffers(SaveLoadDataManager save, RunOutcome run)
    {
        if (run.Mode != GameModeType.Normal)
            return;
        int stage = run.ListedIndex ?? run.Route?.stageIndex ?? -1;
        if (run.IsVictory)
            LimitedPackageCampService.NotifyNormalRunCleared(stage, save.ActiveRun.runId, save.Identity.Owner);
        else
            LimitedPackageCampService.NotifyDeathInStage(stage, isCombatDeath: !IsGivenUp);
    }

    /// <summary>Reports a stage's first clear only, so it comes before this clear is kept.</summary>
    static void ReportProgress(SaveLoadDataManager save, StageManager stages, RunOutcome run)
    {
        if (run.InCampaign is not { } stage || ClearedStages.Now.Has(stage))
            return;
        PlayTime.EnsureCounted(save.CurrentGameData);
        StageProgressTelemetry.Report(
            stage,
            stages.CampaignCatalog.GetChapter(stage.chapterId)?.GetStageCount(stage.difficulty) ?? 0,
            AnalyticsCumulativePlayTime.ToWholeSeconds(save.Local.analyticsCumulativePlayTimeMs)
        );
    }

    /// <summary>Opens the next stage at once, even without a connection.</summary>
    static void KeepClear(SaveLoadDataManager save, StageManager stages, RunOutcome run)
    {
        save.BestFloors.RecordRun();
        stages.MarkCurrentStageAsComplete();
        if (run.ListedIndex is not { } index)
            return;
        OlderCount.RaiseTo(index);
        int chapter = stages.GetChapterIndexForStage(index);
        if (stages.IsLastStageOfChapter(index) && save.Server.highestChapterCleared <= 0 && chapter > 0)
            EventManager.Instance.OnFirstChapterClearedReported?.Invoke(chapter);
    }

    /// <summary>Tells the player when a promised reward was refused.</summary>
    internal static void TellRefused(GameManager game, Task<bool>? given)
    {
        if (given is not null)
            game.Run(Co_TellRefused(given));
    }

    static IEnumerator Co_TellRefused(Task<bool> given)
    {
        yield return given;
        if (given is not { IsCompletedSuccessfully: true, Result: true })
            RunConfirmation.TellRefused();
    }

    /// <param name="Verdict">What the server will say of the run; null when it doesn't hear of it.</param>
    /// <param name="TellAgain">Sends the same report once more.</param>
    /// <param name="Given">False when some of the rewards that are given here were refused.</param>
    readonly record struct Payment(Task<RunVerdict>? Verdict, Func<Task<RunVerdict>?> TellAgain, Task<bool> Given);
}
