/*
 * Leads a visit through measuring, playing and ending, with _part as the stage and _request as the
 * state of the newest server call. Update polls the session in each step, and LookForEnd moves on
 * when a measurement or song is over. StartGameAsync begins a song only after the server has
 * agreed, and SettleAsync fetches the reward and shows the result. Both refuse to run while a
 * request is under way. When one fails, _part stays as it is, so Retry knows what to repeat.
 */
using Engine;
using OutGame.Backend;

/// <summary>The course of a visit, from the measurement to the result.</summary>
public sealed partial class MoonFestivalPlayController
{
    const int MeasuredBeats = 4;

    /// <summary>What the server has paid for the song; null until it has.</summary>
    int? _reward;
    /// <summary>
    /// True from the moment the result is accepted for display until it is hidden again, so that
    /// settling twice can't show it twice.
    /// </summary>
    bool _showingResult;

    protected override void Update()
    {
        if (_session is not { } session)
            return;
        // Set in each step: a popup that closes resets it, since it knows nothing of the song.
        GameManager.Instance.onPopupOpen = true;
        if (_optionsKey.WasPressed)
            OpenOptions();
        // Without open options, Co_Break goes on to the countdown. If OpenOptions has just begun a
        // break in this step, the property is false and no second one starts.
        if (IsBackFromElsewhere)
            _break = Run(Co_Break());
        session.UpdateView();
        // An end reached during a break or a request isn't lost: it is read from the session's
        // state, so a later step finds it.
        if (_request != Request.UnderWay && _break is null)
            LookForEnd(session);
        RefreshView();
    }

    /// <summary>
    /// A finished run is checked before broken audio, so a song that got to its end keeps its
    /// score. Broken audio during play ends the song as left, with no time and no score, but during
    /// a measurement it only leads to the offer to repeat.
    /// </summary>
    void LookForEnd(MoonCollectSession session)
    {
        if (_part == Part.Measuring && session.CalibrationFinished)
            EndCalibration(session);
        else if (_part == Part.Playing && session.PlayRun is { Finished: true } run)
            EndSong(run);
        else if (_part == Part.Playing && session.AudioRestartRequired)
            End(EventRunEnd.Left, 0, 0);
    }

    void StartCalibration()
    {
        EndBreak();
        _part = Part.Measuring;
        // Nothing was asked of the server here, but RefreshView lets input through only in this
        // state. It also clears an earlier failure.
        _request = Request.Answered;
        _hud?.SetTuningState(TuningPanels.Guide);
        _session?.StartCalibration(MeasuredBeats);
        // The application's events tell only of changes. If the window is already in the
        // background, the new measurement has to be held here.
        HandleApplicationActivity();
        RefreshView();
    }

    /// <summary>
    /// If the player's presses were too few or too uneven to measure anything, he can repeat the measurement or go on.
    /// </summary>
    void EndCalibration(MoonCollectSession session)
    {
        // Without a usable offset the part stays Measuring, so this runs again in each step until
        // the player chooses. That branch must therefore stay harmless when repeated.
        if (session.CalibrationApplied)
            StartGame();
        else
            _hud?.SetTuningState(TuningPanels.Complete);
    }

    void SkipCalibration()
    {
        if (_part == Part.Measuring && _break is null)
            StartGame();
    }

    void StartGame() => StartGameAsync().Watch("beginning a song");

    async Task StartGameAsync()
    {
        if (_request == Request.UnderWay || _client is not { } client || _session is not { } session)
            return;
        EndBreak();
        _part = Part.Playing;
        // Set before the first await, so a second press or the next Update can't begin the song
        // twice.
        _request = Request.UnderWay;
        session.StopPlay();
        _hud?.SetTuningState(TuningPanels.Complete);
        RefreshView();
        bool hasFailed = false;
        try
        {
            ServerAnswer<object> begun = await BackendClient.Ask(
                client.BeginAsync(_status, _settings, _songIndex, _level)
            );
            hasFailed = begun.Problem is not null;
            // The visit may have ended while the server was answering, and then no song may start.
            if (!IsOver && !hasFailed)
            {
                session.StartPlay();
                HandleApplicationActivity();
            }
        }
        catch (IOException problem)
        {
            Log.Warning("[MoonFestival] begin: " + problem.Message);
            hasFailed = true;
        }
        finally
        {
            _request = hasFailed ? Request.Failed : Request.Answered;
            _hud?.SetTuningState(TuningPanels.None);
            RefreshView();
        }
    }

    void EndSong(MoonCollectRhythmRun run)
    {
        try
        {
            MoonCollectLocalRecords.SaveCompletedRun(_settings.songs[_songIndex].songId, _level, run);
        }
        // Whatever goes wrong here, the player is still paid for his song.
        catch (Exception problem)
        {
            Log.Warning("[MoonFestival] local record: " + problem.Message);
        }
        // The time is capped at the length of the song: with 90 s of playback, a run that ends at
        // 90.4 s reports 90, and one lost at 40 s reports 40.
        End(
            run.Completed ? EventRunEnd.Completed : EventRunEnd.Defeated,
            Math.Min(run.Chart.PlaybackDuration, run.SongTime),
            run.Score
        );
    }

    void End(string reason, double elapsed, int score)
    {
        _part = Part.Ending;
        // The outcome is handed over once, before settling. A retry calls only Settle and so
        // doesn't prepare it again.
        _client?.PrepareFinish(reason, elapsed, score);
        Settle();
    }

    void Settle() => SettleAsync().Watch("settling a song");

    async Task SettleAsync()
    {
        if (_request == Request.UnderWay || _client is not { } client)
            return;
        _request = Request.UnderWay;
        RefreshView();
        bool hasFailed = false;
        ShowServerLoading();
        try
        {
            // A reward that is already known isn't asked for again. If only the display of the
            // result failed, a retry goes straight to showing it.
            if (_reward is null)
            {
                ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(client.FinishAsync());
                if (IsOver)
                    return;
                hasFailed = answer.Problem is not null;
                if (!hasFailed)
                    _reward = answer.OrFail().confirmedMinigameGrantedAmount;
            }
            if (_reward is { } reward)
                hasFailed = !TryShowResult(reward);
        }
        finally
        {
            // This also runs after the early return for an ended visit, so the popups borrowed for
            // the waiting sign are given back in each case.
            HideServerLoading();
            _request = hasFailed ? Request.Failed : Request.Answered;
            RefreshView();
        }
    }

    /// <returns>False while the result of something else is on the screen. The player can ask for his again.</returns>
    bool TryShowResult(int reward)
    {
        // True here means that there is nothing left to show, which SettleAsync must not take for
        // a failure.
        if (_showingResult || _session is not { PlayRun: { } run } session)
            return true;
        _hud?.FadeFullComboForTransition();
        _showingResult = TransitionCanvasManager.Instance.Results.Show(
            new SongResult(run.Score, session.ResultPerfectCount, session.ResultGoodCount, session.ResultMissCount)
            {
                IsLost = !run.Completed,
                Reward = (_resources.currencyItem, reward),
            },
            onConfirm: LeaveResult,
            before: () =>
            {
                if (_hud is not { } hud)
                    return;
                session.PlayResultMusic();
                hud.Object.IsOn = false;
            }
        );
        if (!_showingResult)
            Log.Warning("[MoonFestival] settle deferred: another result is seen");
        return _showingResult;
    }

    void LeaveResult() =>
        TransitionCanvasManager.Instance.Results.Hide(() =>
        {
            _showingResult = false;
            _hasReadResult = true;
            Close();
        });

    void Retry()
    {
        // A player who leaves has a break until the visit is over. Nothing may begin anew behind his cover.
        if (_request == Request.UnderWay || _break is not null)
            return;
        if (_part == Part.Ending)
            Settle();
        else if (_part == Part.Measuring)
            StartCalibration();
        else
            StartGame();
    }

    /// <summary>Shows what can be pressed now.</summary>
    void RefreshView()
    {
        if (_session is not { } session || _hud is not { } hud)
            return;
        bool isBusy = _request == Request.UnderWay,
            hasFailed = _request == Request.Failed,
            isMeasuring = _part == Part.Measuring;
        hud.SetInputEnabled(
            _request == Request.Answered
                && _part != Part.Ending
                && _break is null
                && session is { PlayPaused: false, AudioRestartRequired: false, PlayRun.Finished: false }
        );
        // A torn measurement lost its audio, while one without an offset ran to its end but gave
        // no result. Either can be repeated, and since nothing is left to skip, the skip button
        // then offers to go on.
        bool isTorn = session.AudioRestartRequired,
            hasNoOffset = session is { CalibrationFinished: true, CalibrationApplied: false };
        hud.options.Object.IsOn = MayLeave;
        // During a break the button usually stays visible but can't be pressed, because
        // CanOpenOptions asks for no break on top of MayLeave.
        hud.options.isPressable = CanOpenOptions;
        hud.skip.Object.IsOn = isMeasuring && !isBusy;
        hud.skip.isPressable = _break is null;
        hud.retry.Object.IsOn = !isBusy && (hasFailed || isMeasuring && (isTorn || hasNoOffset));
        string? told = null;
        if (hasFailed)
            told = _part == Part.Ending ? "festival.no_end" : "festival.no_begin";
        else if (!isBusy && isMeasuring && isTorn)
            told = "festival.torn";
        hud.ShowWays(hasNoOffset || isTorn ? "festival.go_on" : "festival.skip", told);
    }
}
