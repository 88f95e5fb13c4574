using System.Numerics;
using Audio.BGM;
using Engine;
using OutGame.Backend;

/// <summary>
/// One play, from its start to its end: a song, or a measurement of the player's timing. Each step moves the rules on
/// to where the music is (<see cref="Update"/>).
/// </summary>
public sealed partial class MoonCollectSession
{
    const double LeadInSeconds = 1.25,
        MeasuringAttackSeconds = 0.25;

    readonly SongSpeech _speech = new(Game.Of<Texts>());
    SongPlay? _play;
    SongTally _tally = new();

    /// <summary>Where the music was in the last step in which its clock could be trusted.</summary>
    double _stableTime;
    bool _takesPresses = true;

    /// <summary>
    /// A foe was struck or has reached the hero, a strike has hit nobody, or a press was lost because the hero couldn't
    /// strike yet. Whoever hears of it must not stop the play, since its step goes on afterwards.
    /// </summary>
    public event Action<MoonCollectJudgement>? Judged;

    /// <summary>
    /// The hero strikes in a song, whether he hits or not. This is no moment to stop the play either.
    /// </summary>
    public event Action<MoonFestivalInput>? FestivalAttack;

    /// <summary>The rules of the play. They stay after its end, until it is stopped or another begins.</summary>
    public MoonCollectRhythmRun? PlayRun => _play?.Run;
    public bool PlayPaused => _play is { Clock.IsHeld: true };

    /// <summary>
    /// The sound device has skipped a part of the music, so this play can't go on, but only begin anew.
    /// </summary>
    public bool AudioRestartRequired { get; private set; }

    /// <summary>
    /// The second of the song that is judged and shown. It differs from <see cref="AudioTime"/> by how late the player
    /// presses.
    /// </summary>
    public double PlayTime => _play?.Time ?? 0;

    /// <summary>The second of the song that the player hears.</summary>
    public double AudioTime => _play is { } play ? play.Time + play.Clock.Offset : 0;

    /// <summary>How much of the present beat is over.</summary>
    public float BeatPhase
    {
        get
        {
            if (_play is not { Time: >= 0 and var time } play)
                return 0;
            float beat = play.Run.Chart.BeatAtTime(time);
            return beat - MathF.Floor(beat);
        }
    }

    /// <summary>What the player has just done or should do.</summary>
    public string JudgementText => _speech.Said;
    public SongCall Call => _speech.Call;

    public int ResultPerfectCount => _tally.Perfect;
    public int ResultGoodCount => _tally.Good;
    public int ResultMissCount => PlayRun?.States.Count(static state => state == MoonCollectNoteState.Miss) ?? 0;

    public bool PracticeMode { get; set; }
    public bool MetronomeEnabled { get; set; } = true;
    public bool LandingCuesEnabled { get; set; } = true;
    public bool FocusTargets { get; set; } = true;

    /// <exception cref="InvalidOperationException">Something that the song needs is missing.</exception>
    public void StartPlay() => StartRun(measuredBeats: null);

    public void StopPlay()
    {
        SongPlay? play = _play;
        _play = null;
        AudioRestartRequired = false;
        _speech.EndCall();
        if (play is null)
            return;
        play.Dispose();
        _scene.End();
    }

    public void PausePlay()
    {
        if (_play is { IsActive: true, Clock.IsHeld: false } play)
            play.Hold();
    }

    public void TogglePlayPause()
    {
        if (_play is not { IsActive: true } play)
            return;
        if (AudioRestartRequired)
            StartRun(play.Trial?.BeatsPerSet);
        else if (play.Clock.IsHeld)
            play.Resume();
        else
            play.Hold();
    }

    /// <summary>
    /// Sets whether presses count. When they no longer do, a press that waits for its moment is forgotten.
    /// </summary>
    public void SetPlayInputEnabled(bool enabled)
    {
        if (_takesPresses == enabled)
            return;
        _takesPresses = enabled;
        if (_play is not { } play)
            return;
        play.TakesPresses = enabled;
        if (!enabled)
            play.ClearInput();
    }

    /// <summary>Where on the canvas a press counts as this direction.</summary>
    public void SetAttackArea(MoonCollectDirection direction, in Area area, in Matrix3x2 matrix) =>
        _play?.SetArea(direction, area, matrix);

    /// <summary>Strikes now.</summary>
    public MoonCollectJudgement Attack(MoonCollectDirection direction) => Attack(direction, PlayTime);

    /// <param name="time">A second of the song that hasn't been judged yet.</param>
    internal MoonCollectJudgement Attack(MoonCollectDirection direction, double time)
    {
        if (_play is not { IsActive: true, Clock.IsHeld: false, Time: >= 0 } play)
            return MoonCollectJudgement.None;
        MoonCollectJudgement judgement = play.Timeline.PressNow(direction, time);
        if (judgement == MoonCollectJudgement.Recovering)
            Say("festival.say.recovering");
        if (judgement == MoonCollectJudgement.Buffered)
            Say("festival.say.buffered");
        return judgement;
    }

    public void PlayResultMusic()
    {
        BgmState state = PlayRun is { Completed: false } ? BgmState.GameOver : BgmState.VictoryOutro;
        _play?.Sounds.PlayResult(SoundManager.Instance.BgmCatalog.GetEntry(state, default));
    }

    /// <summary>
    /// Moves everything on by a step. It goes by the music and by real time, since the game's own time stands still.
    /// </summary>
    public void UpdateView()
    {
        if (_play is { } play)
            Update(play);
        _scene.HoldAir(PlayPaused);
        if (!PlayPaused)
            _scene.Step(Clock.StepSeconds);
        if (_play is { EndedAt: null, Trial: null, Run.Chart: var chart })
            _scene.Move(chart.BeatAtTime(PlayTime), BeatSeconds(chart, PlayTime));
        else
            _scene.Move(null, 1);
    }

    /// <param name="measuredBeats">For a measurement, the beats in each of its sets; null for a song.</param>
    void StartRun(int? measuredBeats)
    {
        MoonCollectDifficulty difficulty = Settings.GetDifficulty(SelectedSongIndex, Theme, SelectedDifficulty.level);
        MoonCollectEnemyVisual[] roster = SongParts.Require(Settings, difficulty, isSong: measuredBeats is null);
        _scene.Lanes.Check(difficulty.chart!.travelBeats); // Without a chart, the line above has thrown.
        StopPlay();
        try
        {
            Begin(difficulty, roster, measuredBeats);
        }
        catch
        {
            StopPlay();
            throw;
        }
    }

    void Begin(MoonCollectDifficulty difficulty, MoonCollectEnemyVisual[] roster, int? measuredBeats)
    {
        SelectedDifficulty = difficulty;
        _tally = new();
        _stableTime = -LeadInSeconds;
        SongPlay play = measuredBeats is { } beats ? MakeMeasurement(beats) : MakeSong(difficulty, roster);
        _play = play;
        play.TakesPresses = _takesPresses;
        play.Run.Resolved += (note, judgement) => Resolve(play, note, judgement);
        play.Run.GuardBroken += note => BreakGuard(play, note);
        play.Timeline.Attacked += (lane, pressedAt, struckAt, judgement) =>
            Strike(play, lane, pressedAt, struckAt, judgement);
        play.Start(LeadInSeconds);
        play.Sounds.Update(play.Clock, LandingCuesEnabled, MetronomeEnabled);
    }

    SongPlay MakeSong(MoonCollectDifficulty difficulty, MoonCollectEnemyVisual[] roster)
    {
        MoonCollectRhythmRun run = Settings.CreateRun(difficulty, Settings.SecondsOf(SelectedSongIndex), PracticeMode);
        var play = new SongPlay(Settings, run, difficulty.attackDurationSeconds, TimingOffsetMs / 1000.0, trial: null);
        _scene.Begin(run, roster);
        Say("festival.say.start");
        return play;
    }

    SongPlay MakeMeasurement(int beats)
    {
        var trial = new MoonCollectCalibrationTrial(beats);
        var run = new MoonCollectRhythmRun(
            MeasuringChart.Make(trial),
            Settings.hearts * 2,
            MoonCollectCalibrationTrial.CaptureWindowSeconds,
            Settings.perfectWindowSeconds,
            recoveryHeart: false,
            practice: true,
            difficultyLevel: 0
        );
        Say("festival.say.measure");
        return new(Settings, run, MeasuringAttackSeconds, offset: 0, trial);
    }

    void Update(SongPlay play)
    {
        if (play.Clock.IsHeld || play.EndedAt is not null)
            return;
        if (play is { HasLostTime: true, IsActive: true })
        {
            play.Hold(_stableTime);
            AudioRestartRequired = true;
            Say("festival.say.torn");
            return;
        }
        _stableTime = play.Clock.AudioTime;
        double time = play.Time;
        bool isAnswered = play.Advance(time);
        if (!isAnswered)
        {
            Say("festival.say.recovering");
            Judged?.Invoke(MoonCollectJudgement.Recovering);
        }
        if (play.Run.Failed || play.Run.Completed && play.Clock.AudioTime >= play.Run.Chart.PlaybackDuration)
        {
            End(play);
            return;
        }
        play.Sounds.Update(play.Clock, LandingCuesEnabled, MetronomeEnabled);
        if (time < 0)
            return;
        ShowHero(play, time);
        _scene.ShowFoes(time, play.Run.Chart.BeatAtTime(time));
        Mark(play, time);
        _scene.Blows.Show(time);
    }

    void End(SongPlay play)
    {
        play.End();
        _scene.ClearFoes();
        _scene.Blows.Clear();
        _scene.Hero.Reset();
        Say(play.Run.Failed ? "festival.say.lost" : "festival.say.won");
        if (play.Trial is { } trial)
            CompleteCalibration(trial);
    }

    void ShowHero(SongPlay play, double time) =>
        _scene.Hero.Show(time, play.Trial is null ? BeatPhase : 0, canBeHurt: play.Trial is null);

    /// <summary>Marks the next two foes, unless the player has switched that off.</summary>
    void Mark(SongPlay play, double time)
    {
        if (play.Trial is not null)
            return;
        MoonCollectTimingCue next = FocusTargets ? NextAfter(-1) : default;
        _scene.Mark(next, next.visible ? NextAfter(next.note) : default);

        MoonCollectTimingCue NextAfter(int note) =>
            MoonCollectTimingCue.Next(play.Run, time, Settings.goodWindowSeconds, Settings.perfectWindowSeconds, note);
    }

    void Say(string key, params object?[] values) => _speech.Say(key, values);

    static double BeatSeconds(MoonCollectRhythmChart chart, double time)
    {
        float beat = MathF.Floor(chart.BeatAtTime(time));
        return chart.TimeAtBeat(beat + 1) - chart.TimeAtBeat(beat);
    }
}
