using Engine;

namespace Audio.BGM;

/// <summary>
/// Plays one track while the ones before it fade out, in real time. Its volume is a base volume times a multiplier.
/// Fading one of the two stops a fade of the other at the value it has reached.
/// </summary>
public sealed class BgmTrackPlayer(SoundMixer mixer, BgmFxFilter filter, Clock clock)
{
    // Usually two. When tracks change faster than they fade there are more, so that none is cut off.
    readonly List<Track> _tracks = [];
    Track? _active;
    Fade _baseVolume = Fade.Still(1),
        _multiplier = Fade.Still(1),
        _openness = Fade.Still(1);

    public SoundClip? CurrentClip => _active?.Source.Clip;
    public bool IsPlaying => _active is { Source.IsPlaying: true };
    public float CurrentBaseVolume => _baseVolume.At(clock.RealTime);
    public float CurrentVolumeMultiplier => _multiplier.At(clock.RealTime);

    /// <summary>Where a fade of the base volume is going.</summary>
    public float BaseVolumeGoal => _baseVolume.To;

    /// <summary>How many tracks are heard or on their way out.</summary>
    public int PlayingTracks => _tracks.Count(track => track.Source.IsPlaying);

    /// <summary>
    /// Silences the track or lets it be heard again, whatever its two volumes are. It plays on in the meantime.
    /// </summary>
    public void Mute(bool isMuted, float duration) => _openness = To(_openness, isMuted ? 0 : 1, duration);

    public bool IsSameClip(SoundClip? clip) => clip is not null && CurrentClip == clip;

    /// <param name="fadeOutOverride">In seconds; replaces the fade of the entry unless it is below 0.</param>
    /// <param name="forceRestart">Begins the track anew even if it is playing already.</param>
    public void PlayCrossfade(
        in BgmEntry entry,
        float fadeOutOverride = -1,
        float fadeInOverride = -1,
        bool forceRestart = false
    )
    {
        if (entry.clip is null)
            return;
        _baseVolume = Fade.Still(entry.volume);
        if (!forceRestart && IsPlaying && IsSameClip(entry.clip))
            return;
        _multiplier = Fade.Still(CurrentVolumeMultiplier);
        Leave(fadeOutOverride >= 0 ? fadeOutOverride : entry.fadeOut);
        _active = FreeTrack();
        _active.Share = new(0, 1, clock.RealTime, fadeInOverride >= 0 ? fadeInOverride : entry.fadeIn);
        _active.Source.Clip = entry.clip;
        _active.Source.Loop = entry.loop;
        _active.Source.Time = 0;
        Step();
        _active.Source.Play();
    }

    public void FadeVolumeMultiplier(float targetMultiplier, float duration)
    {
        if (duration > 0)
            _baseVolume = Fade.Still(CurrentBaseVolume);
        _multiplier = To(_multiplier, targetMultiplier, duration);
    }

    public void FadeBaseVolume(float targetVolume, float duration)
    {
        _multiplier = Fade.Still(CurrentVolumeMultiplier);
        _baseVolume = To(_baseVolume, targetVolume, duration);
    }

    /// <summary>Fades volume and multiplier at once, for a track that comes back from silence.</summary>
    public void FadeVolumes(float targetVolume, float targetMultiplier, float duration)
    {
        _baseVolume = To(_baseVolume, targetVolume, duration);
        _multiplier = To(_multiplier, targetMultiplier, duration);
    }

    public void SetBaseVolumeImmediate(float volume)
    {
        foreach (Track track in _tracks)
            if (track != _active)
                track.Source.Stop();
        if (_active is not null)
            _active.Share = Fade.Still(1);
        _multiplier = Fade.Still(CurrentVolumeMultiplier);
        _baseVolume = Fade.Still(Math.Clamp(volume, 0, 1));
        Step();
    }

    public void SeekTime(float seconds)
    {
        if (_active is not null)
            _active.Source.Time = seconds;
    }

    /// <summary>Tracks that are already fading out go on with that, unless <paramref name="fadeOut"/> is 0.</summary>
    public void Stop(float fadeOut)
    {
        _baseVolume = Fade.Still(CurrentBaseVolume);
        _multiplier = Fade.Still(CurrentVolumeMultiplier);
        Leave(fadeOut);
        if (fadeOut > 0)
            return;
        foreach (Track track in _tracks)
            track.Source.Stop();
    }

    public void Step()
    {
        double now = clock.RealTime;
        float volume = Math.Clamp(_baseVolume.At(now) * _multiplier.At(now), 0, 1),
            openness = _openness.At(now);
        foreach (Track track in _tracks)
        {
            track.Volume = track.Share.At(now) * (track == _active ? volume : 1);
            track.Source.Volume = track.Volume * openness;
            if (track != _active && track.Source.IsPlaying && track.Share.IsOver(now))
                track.Source.Stop();
        }
    }

    /// <summary>
    /// Lets the active track fade out from the volume that it has now, whatever happens to the two volumes later.
    /// </summary>
    void Leave(float seconds)
    {
        if (_active is null)
            return;
        _active.Share = new(_active.Volume, 0, clock.RealTime, seconds);
        _active = null;
    }

    Track FreeTrack()
    {
        foreach (Track track in _tracks)
            if (!track.Source.IsPlaying)
                return track;
        var free = new Track(new SoundSource(mixer, SoundGroup.Music) { Volume = 0 });
        filter.RegisterSource(free.Source);
        _tracks.Add(free);
        return free;
    }

    Fade To(in Fade from, float target, float duration) =>
        new(from.At(clock.RealTime), Math.Clamp(target, 0, 1), clock.RealTime, duration);

    sealed class Track(SoundSource source)
    {
        public SoundSource Source => source;

        /// <summary>
        /// For the active track its part of the common volume, which rises as the track fades in. For a track that
        /// fades out, the volume itself.
        /// </summary>
        public Fade Share;

        /// <summary>The volume that the track would have if it weren't muted.</summary>
        public float Volume;
    }
}
