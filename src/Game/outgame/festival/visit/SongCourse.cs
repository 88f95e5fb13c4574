using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// The course of a visit to the festival: the player's timing is measured, the server is told that a song begins, the
/// song is played, the server pays for it, and the result is shown. Each part waits for its end, so that none can begin
/// before the one above it is over. What the player can do meanwhile, <see cref="Turn"/> says.
/// </summary>
sealed class SongCourse
{
    const int MeasuredBeats = 4;

    readonly MoonFestivalPlayController _visit;
    readonly MoonCollectSession _session;
    readonly MoonFesUI _screen;
    readonly GenericEventStatus _status;
    readonly Item? _currency;
    readonly MoonFestivalRunClient _client = new();
    readonly SongBreak _break;
    readonly InputAction _optionsKey;
    Routine? _course;
    Turn _turn;

    /// <summary>The button that was pressed in this step.</summary>
    Button? _pressed;

    /// <exception cref="InvalidOperationException">Nobody has signed in.</exception>
    public SongCourse(
        MoonFestivalPlayController visit,
        MoonCollectSession session,
        MoonFesUI screen,
        GenericEventStatus status,
        Item? currency
    )
    {
        _visit = visit;
        _session = session;
        _screen = screen;
        _status = status;
        _currency = currency;
        _break = new(visit, session, screen);
        _optionsKey = Game.Of<Input>().Add(visit, "song-options", Key.Escape, Key.ControllerStart);
        screen.options.Clicked += OpenOptions;
        screen.skip.Clicked += () => Press(screen.skip);
        screen.retry.Clicked += () => Press(screen.retry);
    }

    /// <summary>What the player can do now, besides leaving by the options.</summary>
    enum Turn
    {
        /// <summary>Not even leave: the server is asked, his result is shown, or he leaves already.</summary>
        None,
        Measure,

        /// <summary>Ask again for a song that the server didn't let him begin.</summary>
        BeginAgain,
        Play,

        /// <summary>Ask again for the pay, or for a result that something else has hidden.</summary>
        SettleAgain,
    }

    /// <summary>Whether the player has seen the result to its end.</summary>
    public bool HasReadResult { get; private set; }

    /// <exception cref="InvalidOperationException">Something is missing to measure the timing with.</exception>
    public void Begin()
    {
        Measure();
        _course = _visit.Run(Co_Visit());
    }

    /// <summary>Call it in each step, before the song moves on.</summary>
    public void Step()
    {
        if (_optionsKey.WasPressed)
            OpenOptions();
        if (_turn != Turn.None)
            _break.Step();
    }

    /// <summary>Shows what can be pressed now. Call it at the end of each step.</summary>
    public void ShowButtons()
    {
        _pressed = null;
        bool isMeasuring = _turn == Turn.Measure,
            isTorn = _session.AudioRestartRequired,
            // His presses were too few or too uneven to measure anything.
            hasNoOffset = _session is { CalibrationFinished: true, CalibrationApplied: false };
        _screen.SetInputEnabled(
            _turn is Turn.Measure or Turn.Play
                && !_break.IsOn
                && !isTorn
                && _session is { PlayPaused: false, PlayRun.Finished: false }
        );
        _screen.options.Object.IsOn = _turn != Turn.None;
        _screen.options.isPressable = !_break.IsOn;
        _screen.skip.Object.IsOn = isMeasuring;
        _screen.skip.isPressable = !_break.IsOn;
        _screen.retry.Object.IsOn =
            _turn is Turn.BeginAgain or Turn.SettleAgain || isMeasuring && (isTorn || hasNoOffset);
        _screen.retry.isPressable = !_break.IsOn;
        _screen.ShowWays(
            hasNoOffset || isTorn ? "festival.go_on" : "festival.skip",
            _turn switch
            {
                Turn.BeginAgain => "festival.no_begin",
                Turn.SettleAgain => "festival.no_end",
                Turn.Measure when isTorn => "festival.torn",
                _ => null,
            }
        );
    }

    /// <summary>Gives back all that is borrowed, wherever the course is.</summary>
    public void End()
    {
        // Changes nothing if the song has ended and its result is already written down.
        _client.PrepareFinish(EventRunEnd.Left, 0, 0);
        _course?.Stop();
        _break.End();
    }

    IEnumerator Co_Visit()
    {
        yield return Co_Measure();
        yield return Co_BeginSong();
        yield return Co_Play();
        yield return Co_Settle();
        yield return Co_ReadResult();
    }

    /// <summary>Ends when the timing is known, or when the player goes on without.</summary>
    IEnumerator Co_Measure()
    {
        _turn = Turn.Measure;
        while (!_session.CalibrationApplied && _pressed != _screen.skip)
        {
            if (_pressed == _screen.retry)
                Measure();
            else if (_session.CalibrationFinished)
                _screen.SetTuningState(TuningPanels.Complete);
            yield return null;
        }
        _session.StopPlay();
    }

    IEnumerator Co_BeginSong()
    {
        while (true)
        {
            _turn = Turn.None;
            _screen.SetTuningState(TuningPanels.Complete);
            Task<bool> begun = TryBegin();
            yield return Wait.Ended(begun);
            _screen.SetTuningState(TuningPanels.None);
            if (begun is { IsCompletedSuccessfully: true, Result: true })
                yield break;
            yield return Co_AwaitRetry(Turn.BeginAgain);
        }
    }

    IEnumerator Co_Play()
    {
        _turn = Turn.Play;
        _session.StartPlay();
        _break.HoldIfAway();
        while (_break.IsOn || _session is { AudioRestartRequired: false, PlayRun.Finished: false })
            yield return null;
        if (_session.PlayRun is { Finished: true } run)
            NoteEnd(run);
        else
            _client.PrepareFinish(EventRunEnd.Left, 0, 0);
    }

    /// <summary>Ends when the player is paid and his result is on the screen.</summary>
    IEnumerator Co_Settle()
    {
        int? reward = null;
        while (true)
        {
            _turn = Turn.None;
            using (new SongPopups(_screen, shown: null))
            using (new SlowWait(0))
            {
                if (reward is null)
                {
                    Task<int?> paid = TrySettle();
                    yield return Wait.Ended(paid);
                    reward = paid.IsCompletedSuccessfully ? paid.Result : null;
                }
                if (reward is { } coins && TryShowResult(coins))
                    yield break;
            }
            yield return Co_AwaitRetry(Turn.SettleAgain);
        }
    }

    IEnumerator Co_ReadResult()
    {
        try
        {
            yield return Wait.Until(() => HasReadResult);
        }
        finally
        {
            if (!HasReadResult)
                TransitionCanvasManager.InstanceOrNone?.Results.Hide();
        }
    }

    IEnumerator Co_AwaitRetry(Turn turn)
    {
        _turn = turn;
        // The press that has led here again still counts in this step.
        do yield return null;
        while (_pressed != _screen.retry);
    }

    void Measure()
    {
        _screen.SetTuningState(TuningPanels.Guide);
        _session.StartCalibration(MeasuredBeats);
        _break.HoldIfAway();
    }

    /// <returns>False if the server or the disk refuses the song.</returns>
    async Task<bool> TryBegin()
    {
        try
        {
            Task beginning = _client.BeginAsync(
                _status,
                _session.Settings,
                _session.SelectedSongIndex,
                _session.SelectedDifficulty.level
            );
            return (await BackendClient.Ask(beginning)).Problem is null;
        }
        catch (IOException problem)
        {
            Log.Warning("[MoonFestival] begin: " + problem.Message);
            return false;
        }
    }

    void NoteEnd(MoonCollectRhythmRun run)
    {
        try
        {
            MoonCollectLocalRecords.SaveCompletedRun(
                _session.Settings.songs[_session.SelectedSongIndex].songId,
                _session.SelectedDifficulty.level,
                run
            );
        }
        // Whatever goes wrong here, the player is still paid for his song.
        catch (Exception problem)
        {
            Log.Warning("[MoonFestival] local record: " + problem.Message);
        }
        _client.PrepareFinish(
            run.Completed ? EventRunEnd.Completed : EventRunEnd.Defeated,
            Math.Min(run.Chart.PlaybackDuration, run.SongTime),
            run.Score
        );
    }

    /// <returns>What the server has paid; null if it hasn't.</returns>
    async Task<int?> TrySettle() =>
        (await BackendClient.Ask(_client.FinishAsync())).Said?.confirmedMinigameGrantedAmount;

    /// <returns>False while the result of something else is on the screen.</returns>
    bool TryShowResult(int reward)
    {
        MoonCollectRhythmRun run = _session.PlayRun!; // It stays after its end.
        _screen.FadeFullComboForTransition();
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        bool isShown = covers.Results.Show(
            new SongResult(run.Score, _session.ResultPerfectCount, _session.ResultGoodCount, _session.ResultMissCount)
            {
                IsLost = !run.Completed,
                Reward = (_currency, reward),
            },
            onConfirm: () =>
                covers.Results.Hide(() =>
                {
                    HasReadResult = true;
                    Close();
                }),
            before: () =>
            {
                if (!_screen.IsAlive)
                    return;
                _session.PlayResultMusic();
                _screen.Object.IsOn = false;
            }
        );
        if (!isShown)
            Log.Warning("[MoonFestival] settle deferred: another result is seen");
        return isShown;
    }

    /// <summary>Of two presses in one step the first counts, or the song would begin behind the options.</summary>
    void Press(Button button)
    {
        if (!_break.IsOn)
            _pressed = button;
    }

    /// <inheritdoc cref="Press"/>
    void OpenOptions()
    {
        if (_turn != Turn.None && _pressed is null)
            _break.OpenOptions(Leave);
    }

    /// <summary>The player gives up the song.</summary>
    void Leave()
    {
        if (_turn == Turn.None)
            return;
        _turn = Turn.None;
        _course?.Stop();
        TransitionCanvasManager.Instance.TransitionMoonEvent(Close);
    }

    /// <summary>
    /// Leads back to where the player came from. If a song was begun, the server hears afterwards that he has left it.
    /// </summary>
    void Close()
    {
        if (!_visit.IsAlive)
            return;
        _visit.Object.Destroy();
        if (_client.HasPending)
            SettleAfterwards().Watch("settling a song that was left");
    }

    /// <summary>If this fails, it is done before the next song.</summary>
    async Task SettleAfterwards()
    {
        using var wait = new SlowWait(0);
        await BackendClient.Ask(_client.FinishAsync());
    }
}
