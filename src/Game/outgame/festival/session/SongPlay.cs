using System.Numerics;
using Engine;

/// <summary>
/// One play of a song, or one measurement of a player's timing: its rules, its presses and its sound.
/// </summary>
sealed class SongPlay : IDisposable
{
    readonly SoundMixer _mixer = Game.Of<SoundMixer>();
    readonly MoonCollectTimestampInput _input;
    int _clockJumps;

    /// <summary>A press was made, and the hero hasn't struck since.</summary>
    bool _isUnanswered;

    /// <param name="attackSeconds">How long the hero can't strike again.</param>
    /// <param name="offset">How many seconds later than the music the player presses.</param>
    /// <param name="trial">Collects the presses of a measurement; null for a song.</param>
    public SongPlay(
        MoonCollectSettings settings,
        MoonCollectRhythmRun run,
        double attackSeconds,
        double offset,
        MoonCollectCalibrationTrial? trial
    )
    {
        Run = run;
        AttackSeconds = attackSeconds;
        Trial = trial;
        Clock = new(offset);
        Timeline = new(run, attackSeconds);
        Sounds = new(settings, run, trial is not null);
        _input = new(Press);
        Timeline.Attacked += (_, _, _, _) => _isUnanswered = false;
    }

    public MoonCollectRhythmRun Run { get; }
    public MoonCollectCalibrationTrial? Trial { get; }
    public MoonCollectAttackTimeline Timeline { get; }
    public SongClock Clock { get; }
    public SongSounds Sounds { get; }
    public double AttackSeconds { get; }
    public bool TakesPresses { get; set; }

    /// <summary>The second of the song at which the play ended; null before that.</summary>
    public double? EndedAt { get; private set; }

    public double Time => EndedAt ?? Clock.PlayTime;
    public bool IsActive => !Run.Finished;

    /// <summary>
    /// The sound device has skipped a part of the music, so presses can no longer be matched to beats.
    /// </summary>
    public bool HasLostTime => _mixer.ClockJumps != _clockJumps;

    public void Start(double leadInSeconds)
    {
        Clock.Begin(leadInSeconds);
        Go();
    }

    /// <param name="at">The second of the music to stop at, if the clock's own can't be trusted.</param>
    public void Hold(double? at = null)
    {
        Clock.Hold(at);
        ClearInput();
        Sounds.Hold(Clock.AudioTime);
    }

    public void Resume()
    {
        Clock.Resume();
        Go();
    }

    public void End()
    {
        EndedAt = Clock.PlayTime;
        Sounds.Stop();
    }

    /// <summary>Judges all presses up to that second of the song, and moves the foes on.</summary>
    /// <returns>False when a press was lost because the hero couldn't strike yet.</returns>
    public bool Advance(double time)
    {
        Timeline.Update(time);
        bool isLost = _isUnanswered && !Timeline.HasPending && time >= 0 && IsActive;
        if (!Timeline.HasPending)
            _isUnanswered = false;
        return !isLost;
    }

    /// <summary>Forgets all presses, without reporting them as lost.</summary>
    public void ClearInput()
    {
        Timeline.ClearInput();
        _isUnanswered = false;
    }

    public void SetArea(MoonCollectDirection lane, in Area area, in Matrix3x2 matrix) =>
        _input.SetArea(lane, area, matrix);

    public void Dispose()
    {
        _input.Dispose();
        Sounds.Stop();
    }

    void Go()
    {
        _clockJumps = _mixer.ClockJumps;
        Sounds.Play(Clock);
    }

    void Press(MoonCollectDirection lane, double pressed)
    {
        if (!TakesPresses || !IsActive || Clock.IsHeld || Trial is not null && lane != MoonCollectDirection.Left)
            return;
        if (Clock.TimeOf(pressed) is not { } time)
            return;
        _isUnanswered = true;
        Timeline.Enqueue(lane, time);
    }
}
