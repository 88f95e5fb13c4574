using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>What is played, from the measurement to the result.</summary>
public sealed partial class MoonFestivalPlayController
{
    const int MeasuredBeats = 4;

    int _reward;
    bool _calibrationPresented,
        _settled,
        _showingResult;

    protected override void Update()
    {
        if (_closed || _session is not { } session)
            return;
        // Popups that come and go think that play goes on.
        GameManager.Instance.onPopupOpen = true;
        if (_optionsKey is { WasPressed: true })
            OpenOptions();
        if (CanResumeAfterInterruption)
            BeginResume();
        session.UpdateView();
        if (!_busy && !_ending && !_resuming && session.PlayRun is { Finished: true } run)
        {
            if (!_calibrating)
                EndSong(run);
            else if (session.CalibrationFinished && !_calibrationPresented)
                PresentCalibrationComplete();
        }
        // While the options are open it waits.
        if (session.AudioRestartRequired && !_ending && !_busy && !_calibrating && !_resuming)
            End(SongEnd.Left, 0, 0);
        RefreshView();
    }

    void StartCalibration()
    {
        CancelResume();
        (_ending, _requestFailed, _calibrationPresented, _calibrating) = (false, false, false, true);
        _hud?.SetTuningState(TuningPanels.Guide);
        _session?.StartCalibration(MeasuredBeats);
        HandleApplicationActivity();
        RefreshView();
    }

    void PresentCalibrationComplete()
    {
        _calibrationPresented = true;
        if (_session is { CalibrationApplied: true })
            StartGame();
        else
        {
            _hud?.SetTuningState(TuningPanels.Complete);
            RefreshView();
        }
    }

    void SkipCalibration()
    {
        if (_calibrating && !_busy && !_closed && !_resuming)
            StartGame();
    }

    void StartGame() => StartGameAsync().Watch("beginning a song");

    async Task StartGameAsync()
    {
        if (_busy || _closed || _client is not { } client || _session is not { } session)
            return;
        CancelResume();
        _calibrating = false;
        session.StopPlay();
        _hud?.SetTuningState(TuningPanels.Complete);
        (_requestFailed, _busy) = (false, true);
        RefreshView();
        try
        {
            ServerAnswer<object> begun = await BackendClient.Ask(
                client.BeginAsync(_status, _settings, _songIndex, _level)
            );
            _requestFailed = begun.Problem is not null;
            if (!_closed && !_requestFailed)
            {
                _ending = false;
                session.StartPlay();
                HandleApplicationActivity();
            }
        }
        catch (IOException problem)
        {
            Log.Warning("[MoonFestival] begin: " + problem.Message);
            _requestFailed = true;
        }
        finally
        {
            _busy = false;
            if (!_closed)
            {
                _hud?.SetTuningState(TuningPanels.None);
                RefreshView();
            }
        }
    }

    void EndSong(MoonCollectRhythmRun run)
    {
        try
        {
            MoonCollectLocalRecords.SaveCompletedRun(_settings.songs[_songIndex].songId, _level, run);
        }
        catch (Exception problem)
        {
            Log.Warning("[MoonFestival] local record: " + problem.Message);
        }
        End(
            run.Completed ? SongEnd.Completed : SongEnd.Defeated,
            Math.Min(run.Chart.PlaybackDuration, run.SongTime),
            run.Score
        );
    }

    void End(string reason, double elapsed, int score)
    {
        _ending = true;
        if (_client is not { } client)
        {
            Close();
            return;
        }
        client.PrepareFinish(reason, elapsed, score);
        Settle();
    }

    void Settle() => SettleAsync().Watch("settling a song");

    async Task SettleAsync()
    {
        if (_busy || _client is not { } client)
            return;
        (_requestFailed, _busy) = (false, true);
        RefreshView();
        ShowServerLoading();
        try
        {
            if (!_settled)
            {
                ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(client.FinishAsync());
                if (_closed)
                    return;
                _requestFailed = answer.Problem is not null;
                if (answer.Problem is null)
                    (_reward, _settled) = (answer.OrFail().confirmedMinigameGrantedAmount, true);
            }
            if (_settled)
                ShowResult();
        }
        finally
        {
            HideServerLoading();
            _busy = false;
            RefreshView();
        }
    }

    void ShowResult()
    {
        if (_showingResult || _session is not { } session)
            return;
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        _hud?.FadeFullComboForTransition();
        covers.resultPanel.SetSongLost(session.PlayRun is { Completed: false });
        bool isSeen = false;
        _showingResult = covers.ShowMoonEventResultWithTransition(
            session.PlayRun?.Score ?? 0,
            session.ResultPerfectCount,
            session.ResultGoodCount,
            session.ResultMissCount,
            () =>
            {
                isSeen = true;
                if (_closed)
                    return;
                session.PlayResultMusic();
                if (_hud is not null)
                    _hud.Object.IsOn = false;
            },
            LeaveResult,
            _resources.currencyItem,
            _reward
        );
        if (!_showingResult)
            throw new InvalidOperationException("Result(MoonEvent) 결과 UI를 표시할 수 없습니다.");
        Run(
            Co_Unless(
                () => isSeen,
                () =>
                {
                    covers.JustHideResultUI();
                    Log.Warning("[MoonFestival] settle deferred: the result was never covered");
                    (_showingResult, _requestFailed) = (false, true);
                }
            )
        );
    }

    void LeaveResult()
    {
        TransitionCanvasManager.Instance.ExitMoonEventResult(LeaveNow);
        Run(Co_Unless(() => _closed, LeaveNow));

        void LeaveNow()
        {
            (_showingResult, _hasReadResult) = (false, true);
            Close();
        }
    }

    /// <summary>Goes another way when a cover was lost.</summary>
    IEnumerator Co_Unless(Func<bool> hasAnswered, Action otherwise)
    {
        double start = Clock.RealTime;
        while (!hasAnswered())
        {
            if (Clock.IsRealOver(start + LongestCoverSeconds))
            {
                otherwise();
                yield break;
            }
            yield return null;
        }
    }

    void Retry()
    {
        if (_busy || _closed)
            return;
        if (_ending)
            Settle();
        else if (_calibrating)
            StartCalibration();
        else
            StartGame();
    }

    /// <summary>What can be pressed now.</summary>
    void RefreshView()
    {
        if (_session is not { } session || _hud is not { } hud)
            return;
        hud.SetInputEnabled(
            !_busy
                && !_ending
                && !_resuming
                && !_requestFailed
                && session is { PlayPaused: false, AudioRestartRequired: false, PlayRun.Finished: false }
        );
        bool isTorn = session.AudioRestartRequired,
            hasNoOffset = session is { CalibrationFinished: true, CalibrationApplied: false };
        hud.options.Object.IsOn = !_busy && (!_ending || _requestFailed);
        hud.options.isPressable = CanOpenOptions;
        hud.skip.Object.IsOn = _calibrating && !_busy;
        hud.skip.isPressable = !_busy && !_resuming;
        hud.retry.Object.IsOn = !_busy && (_requestFailed || _calibrating && (isTorn || hasNoOffset));
        string? told =
            _busy ? null
            : _requestFailed
                ? _ending ? "festival.no_end"
                    : "festival.no_begin"
            : _calibrating && isTorn ? "festival.torn"
            : null;
        hud.ShowWays(hasNoOffset || isTorn ? "festival.go_on" : "festival.skip", told);
        hud.Refresh();
    }
}
