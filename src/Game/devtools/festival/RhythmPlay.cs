/*
 * Runs the rules of a song against the clock of the sound mixer. Presses, from the input or from
 * PressUntil, are queued in the timeline with their time in the song; Step then lets the timeline
 * judge them up to Time, reports lost presses and sets the cues and the volume. Results come back
 * through Struck and Run. Step has to be called regularly, and Dispose ends the input and the
 * music.
 */
using Engine;

/// <summary>One play of a song as developers try it: the rules with their music, clicks and presses, and nothing to see.</summary>
sealed class RhythmPlay : IDisposable
{
    const double LeadInSeconds = 1.25;
    const int CueVoices = 4;

    readonly SoundMixer _mixer = Game.Of<SoundMixer>();
    readonly Input _steps = Game.Of<Input>();
    readonly MoonCollectSettings _settings;
    readonly MoonCollectAttackTimeline _timeline;
    readonly MoonCollectTimestampInput _input;
    readonly MoonCollectCueTrack _landings;
    readonly SoundSource _music, _effects;
    readonly SoundClip _perfect = MoonCollectTones.Perfect(), _good = MoonCollectTones.Good();
    readonly double _start;
    /// <summary>
    /// Where the last step ended in the song; PressUntil presses only what lies after it.
    /// </summary>
    double _playedUntil;
    /// <summary>
    /// Set by a press of the player and cleared when an attack comes of it. Presses of PressUntil
    /// go past it.
    /// </summary>
    bool _hasPressed;

    public RhythmPlay(MoonCollectSettings settings, int song, int level)
    {
        _settings = settings;
        Roster = settings.GetEnemyRoster();
        Run = settings.CreateRun(song, level);
        _timeline = new(Run, settings.GetSongDifficulty(song, level).attackDurationSeconds);
        _timeline.Attacked += (lane, _, _, judgement) =>
        {
            _hasPressed = false;
            Struck?.Invoke(lane, judgement);
        };
        _input = new((lane, time) =>
        {
            _hasPressed = true;
            // Uses the moment of the press itself, not that of the step, so judging does not
            // depend on the frame rate.
            _timeline.Enqueue(lane, _mixer.TimeAt(time) - _start);
        });
        Run.Resolved += (note, judgement) => Sound(judgement);

        _music = new(_mixer, SoundGroup.Music) { Clip = Run.Chart.song };
        _effects = new(_mixer, SoundGroup.Effects);
        _landings = new([.. Enumerable.Range(0, CueVoices).Select(_ => new SoundSource(_mixer, SoundGroup.Effects))], MoonCollectTones.Landing(),
            [.. Enumerable.Range(0, Run.States.Length).Select(note => (float)Run.HitTime(note))]);
        // Taken once everything is built. Time therefore begins below zero, at about -1.25, and
        // reaches zero as the music starts.
        _start = _mixer.Time + LeadInSeconds;
        _music.PlayAt(_start);
    }

    public event Action<MoonCollectDirection, MoonCollectJudgement>? Struck;

    /// <summary>A press came while the hero was still striking, and is lost.</summary>
    public event Action? Dropped;

    public MoonCollectRhythmRun Run { get; }
    public MoonCollectEnemyVisual[] Roster { get; }

    /// <summary>Nobody has to press anything.</summary>
    public bool PlaysItself { get; set; }

    /// <summary>Seconds of the song that the player heard when this step ended. Steps that make up for a slow picture lie behind the sound, or the rules would be past presses that are still to come.</summary>
    public double Time => _mixer.TimeAt(_steps.StepEnd) - _start;

    public void SetArea(MoonCollectDirection lane, Box pad) => _input.SetArea(lane, pad.AreaOnCanvas, System.Numerics.Matrix3x2.Identity);

    public void Step()
    {
        double time = Time;
        // Presses are queued before the timeline is updated, so they count in this step, and
        // _playedUntil moves on only after they were picked.
        if (PlaysItself) PressUntil(time);
        _playedUntil = time;
        _timeline.Update(time);
        // Still set with nothing pending means that the press led to no attack. It is reported
        // only between the start and the end of the song.
        if (_hasPressed && !_timeline.HasPending)
        {
            _hasPressed = false;
            if (time >= 0 && !Run.Finished) Dropped?.Invoke();
        }
        _landings.Update(_mixer.Time - _start, _start, !Run.Finished, _settings.landingCueVolume, muted: false);
        double left = Run.Chart.PlaybackDuration - time;
        // Silent after a failure; otherwise full until the last EndingFadeSeconds, with half of
        // them left at 0.5.
        _music.Volume = Run.Failed ? 0 : (float)Math.Clamp(left / MoonCollectRhythmChart.EndingFadeSeconds, 0, 1);
    }

    public void Dispose()
    {
        _input.Dispose();
        _music.Stop();
        _landings.Reset(0);
    }

    void PressUntil(double time)
    {
        for (int i = 0; i < Run.States.Length; i++)
        {
            // Hearts need no press.
            if (Run.IsRecovery(i)) continue;
            MoonCollectDirection lane = Run.Chart.notes[i].direction;
            Press(lane, Run.HitTime(i));
            if (Run.IsOppositeHit(i)) Press(MoonCollectEnemyVisual.Opposite(lane), Run.HitTime(i));
            if (Run.IsDoubleHit(i)) Press(lane, Run.FollowupTime(i));
        }

        void Press(MoonCollectDirection lane, double moment)
        {
            // The start is exclusive and the end inclusive, so a moment on the border of two steps
            // is pressed once.
            if (moment > _playedUntil && moment <= time) _timeline.Enqueue(lane, moment);
        }
    }

    void Sound(MoonCollectJudgement judgement)
    {
        // Other judgements make no sound.
        if (judgement is not (MoonCollectJudgement.Perfect or MoonCollectJudgement.Good)) return;
        _effects.PlayOnce(judgement == MoonCollectJudgement.Perfect ? _perfect : _good, _settings.judgementCueVolume);
        if (_settings.attackSound is { } blow) _effects.PlayOnce(blow, _settings.attackSoundVolume * 0.65f);
    }
}
