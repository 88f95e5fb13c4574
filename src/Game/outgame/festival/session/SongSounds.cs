using Audio.BGM;
using Engine;

/// <summary>
/// Everything that is heard of one play: the music, a click for each beat and each landing of a foe, and the sounds of
/// strikes and of foes that fall.
/// </summary>
sealed class SongSounds
{
    const int StrikeVoices = 6,
        BeatVoices = 4;
    const float BeatShare = 0.5f,
        BlowShare = 0.65f,
        FallShare = 0.6f;

    readonly SoundMixer _mixer = Game.Of<SoundMixer>();
    readonly MoonCollectSettings _settings;
    readonly MoonCollectRhythmRun _run;
    readonly bool _isMeasurement;
    readonly SoundSource _music,
        _blow,
        _fall,
        _judgement;
    readonly SoundClip _perfect = MoonCollectTones.Perfect(),
        _good = MoonCollectTones.Good();

    /// <summary>A click for each moment at which a foe has to be struck, and for each beat.</summary>
    readonly MoonCollectCueTrack _strikes,
        _beats;

    /// <summary>For each note, its clicks in <see cref="_strikes"/>, the earliest first.</summary>
    readonly int[][] _clicksOf;

    public SongSounds(MoonCollectSettings settings, MoonCollectRhythmRun run, bool isMeasurement)
    {
        _settings = settings;
        _run = run;
        _isMeasurement = isMeasurement;
        _music = new(_mixer, SoundGroup.Music) { Clip = run.Chart.song };
        _blow = Effect();
        _fall = Effect();
        _judgement = Effect();
        // Strikes on the same beat share a click.
        (int Note, float Time)[] clicks =
        [
            .. from note in Enumerable.Range(0, run.States.Length)
            from beat in run.StrikesOf(note).Select(static strike => strike.Beat).Distinct()
            orderby beat
            select (note, (float)run.Chart.TimeAtBeat(beat)),
        ];
        _strikes = new(
            Voices(StrikeVoices, Effect),
            MoonCollectTones.Landing(),
            Array.ConvertAll(clicks, static click => click.Time)
        );
        ILookup<int, int> clicksOf = clicks
            .Index()
            .ToLookup(static click => click.Item.Note, static click => click.Index);
        _clicksOf = [.. run.States.Select((_, note) => clicksOf[note].ToArray())];
        // Played as music, so that a player who has switched the effects off still hears the beat.
        _beats = new(
            Voices(BeatVoices, () => new(_mixer, SoundGroup.Music)),
            MoonCollectTones.BeatClick(),
            run.Chart.beatTimes
        );
    }

    static bool IsMuted => SoundManager.Instance.GetSFXMute();

    /// <summary>Plans the music, from wherever the clock is in it.</summary>
    public void Play(SongClock clock)
    {
        double from = Math.Max(0, clock.AudioTime);
        _music.Stop();
        _music.Time = from;
        _music.PlayAt(clock.Start + from);
    }

    public void Update(SongClock clock, bool hasLandings, bool hasBeats)
    {
        float ending = EndingVolume(clock.AudioTime);
        if (!_isMeasurement)
            _music.Volume = ending;
        _strikes.Update(
            clock.SoundTime,
            clock.Start,
            hasLandings && !_isMeasurement,
            _settings.landingCueVolume,
            IsMuted
        );
        _beats.Update(
            clock.SoundTime,
            clock.Start,
            hasBeats || _isMeasurement,
            _settings.metronomeVolume * (_isMeasurement ? 1 : BeatShare * ending),
            muted: false
        );
    }

    /// <summary>Drops the clicks of a foe that is gone.</summary>
    public void Cancel(int note)
    {
        foreach (int click in _clicksOf[note])
            _strikes.Cancel(click);
    }

    /// <summary>
    /// Drops the click for the first strike at a foe that waits for another one. That one's click is still to come.
    /// </summary>
    public void CancelFirst(int note) => _strikes.Cancel(_clicksOf[note][0]);

    /// <summary>Plays the sound of a blow, which cuts that of the blow before.</summary>
    public void Blow() => Play(_blow, _settings.attackSound, _settings.attackSoundVolume * BlowShare);

    public void Fall(SoundClip? sound) => Play(_fall, sound, _settings.deathSoundVolume * FallShare);

    public void Judge(bool isPerfect) => Play(_judgement, isPerfect ? _perfect : _good, _settings.judgementCueVolume);

    public void BreakGuard() => Play(_judgement, _settings.skeleton?.guardSound, _settings.judgementCueVolume);

    /// <summary>Stops everything, also what is planned. <see cref="Play(SongClock)"/> plans it anew.</summary>
    public void Hold(double songTime)
    {
        // Paused, not stopped: that would throw away the part of the song that is already decoded.
        _music.Pause();
        StopEffects(songTime);
    }

    public void Stop()
    {
        _music.Stop();
        StopEffects(0);
    }

    public void PlayResult(in BgmEntry entry)
    {
        if (entry.clip is null)
            return;
        _music.Stop();
        _music.Clip = entry.clip;
        _music.Loop = entry.loop;
        _music.Volume = entry.volume;
        _music.Play();
    }

    void StopEffects(double songTime)
    {
        _strikes.Reset(songTime);
        _beats.Reset(songTime);
        _blow.Stop();
        _fall.Stop();
        _judgement.Stop();
    }

    float EndingVolume(double audioTime)
    {
        double left = (_run.Chart.PlaybackDuration - audioTime) / MoonCollectRhythmChart.EndingFadeSeconds;
        return SongCurve.Smooth(left);
    }

    static void Play(SoundSource source, SoundClip? clip, float volume)
    {
        if (clip is null || volume <= 0 || IsMuted)
            return;
        source.Stop();
        source.PlayOnce(clip, volume);
    }

    static SoundSource[] Voices(int count, Func<SoundSource> make) =>
        [.. Enumerable.Range(0, count).Select(_ => make())];

    SoundSource Effect() => new(_mixer, SoundManager.Instance.LocalPreviewSfxMixerGroup);
}
