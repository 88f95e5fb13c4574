using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Decides whether a sound effect may play, and how high and loud it is.</summary>
public partial class SoundManager
{
    const float MostPitchVariance = 0.3f,
        OldStartSeconds = 5;
    const int RememberedClips = 32;

    /// <summary>
    /// Effects that rise in a row sound higher each time, as long as the next one follows within this time.
    /// </summary>
    public float rowSeconds = 0.6f;

    /// <summary>
    /// How many half tones higher each effect of a row is. These five tones sound well in any order, up to an octave.
    /// </summary>
    public int[] rowHalfTones = [0, 2, 4, 7, 9, 12];

    readonly Dictionary<SoundClip, double> _sfxDebounceLastPlayTime = [];
    readonly Dictionary<SfxId, double> _sfxLastPlayTime = [];
    readonly Dictionary<SfxId, (double Last, int Length)> _rows = [];
    bool _sfxSuppressed;

    public void PlaySfx(SfxId id, float volumeScale = 1) => Play(id, null, null, volumeScale);

    public void PlaySfx(SfxId id, Vector2 worldPosition) => Play(id, null, worldPosition, 1);

    public void PlaySfxOnChannel(SfxId id, SfxChannel channel) => Play(id, channel, null, 1);

    public void PlaySFX(SoundClip clip, float volumeScale = 1)
    {
        if (CanPlay(SfxChannel.SFX))
            _emitters.Start(clip, SfxChannel.SFX, null, 0, volumeScale);
    }

    public void PlaySFX(SoundClip clip, Vector2 worldPosition, float volumeScale = 1, float spatialBlend = 1)
    {
        if (CanPlay(SfxChannel.SFX))
            _emitters.Start(clip, SfxChannel.SFX, worldPosition, spatialBlend, volumeScale);
    }

    public bool PlaySFXDebounced(
        SoundClip? clip,
        Vector2 worldPosition,
        float cooldownSeconds,
        float volumeScale = 1,
        float spatialBlend = 1
    )
    {
        if (clip is null || !CanPlay(SfxChannel.SFX) || !TryStartCooldown(clip, cooldownSeconds))
            return false;
        _emitters.Start(clip, SfxChannel.SFX, worldPosition, spatialBlend, volumeScale);
        return true;
    }

    /// <param name="delay">In seconds of game time.</param>
    public void PlayRawClipAt(
        SoundClip clip,
        Vector2 worldPosition,
        float volume,
        float spatialBlend,
        float pitch,
        float delay
    )
    {
        if (!CanPlay(SfxChannel.SFX))
            return;
        if (delay > 0)
            After(delay, () => PlayRawClipAt(clip, worldPosition, volume, spatialBlend, pitch, delay: 0));
        else
            _emitters.Start(clip, SfxChannel.SFX, worldPosition, spatialBlend, volume, pitch);
    }

    /// <summary>False when the sound has no length.</summary>
    public bool TryGetSfxClipLength(SfxId id, out float length)
    {
        length = (float)(soundDatabase.GetClip(id)?.Seconds ?? 0);
        return length > 0;
    }

    /// <summary>Refuses all sound effects and stops those that play. Music goes on.</summary>
    public void SetSfxSuppressed(bool suppressed)
    {
        _sfxSuppressed = suppressed;
        if (suppressed)
            _emitters.StopAll();
    }

    /// <summary>Ends all effects that have a place in the room. The others go on.</summary>
    public void StopAllWorldPooledSfxEmitters() => _emitters.StopInRoom();

    bool CanPlay(SfxChannel channel) => !_sfxSuppressed && !(channel == SfxChannel.UI ? _uiMuteCached : _sfxMuteCached);

    void Play(SfxId id, SfxChannel? forced, Vector2? worldPosition, float volumeScale)
    {
        if (id == SfxId.None)
            return;
        if (!soundDatabase.TryGet(id, out SoundDatabase.Entry entry))
        {
            if (logMissingEvents)
                Log.Warning($"[sound] there is no {id}");
            return;
        }
        SfxChannel channel = forced ?? entry.channel;
        if (!CanPlay(channel) || IsTooSoon(id, entry))
            return;
        // Drawn before the next check, so that chance doesn't depend on how many sounds still play.
        float pitch = DrawPitch(entry);
        bool isCounted = entry.maxPolyphony > 0;
        if (isCounted && _emitters.CountOf(id) >= entry.maxPolyphony)
            return;
        // Noted only for a sound that really plays, since a refused one must not hold up the next.
        _sfxLastPlayTime[id] = Clock.RealTime;
        if (entry.risesInRow)
            pitch *= PitchInRow(id);

        float volume = (entry.volume > 0 ? entry.volume : soundDatabase.DefaultVolume) * volumeScale;
        Vector2? place = channel == SfxChannel.SFX ? worldPosition : null;
        _emitters.Start(
            entry.clip!, // Entries without one aren't found.
            channel,
            place,
            place is null ? 0 : entry.spatialBlend,
            volume,
            pitch,
            isCounted ? id : SfxId.None
        );
    }

    bool IsTooSoon(SfxId id, in SoundDatabase.Entry entry) =>
        _sfxLastPlayTime.TryGetValue(id, out double last) && !Clock.IsRealOver(last + entry.minRetriggerInterval);

    float DrawPitch(in SoundDatabase.Entry entry)
    {
        float variance = Math.Min(entry.pitchVariance, MostPitchVariance);
        return variance > 0 ? Game.Of<IChance>().Between(1 - variance, 1 + variance) : 1;
    }

    float PitchInRow(SfxId id)
    {
        int length =
            _rows.TryGetValue(id, out var row) && !Clock.IsRealOver(row.Last + rowSeconds) ? row.Length + 1 : 0;
        _rows[id] = (Clock.RealTime, length);
        return MathF.Pow(2, rowHalfTones[Math.Min(length, rowHalfTones.Length - 1)] / 12f);
    }

    /// <summary>False, and nothing is noted, while the clip's last cooldown isn't over.</summary>
    bool TryStartCooldown(SoundClip clip, float cooldownSeconds)
    {
        if (cooldownSeconds <= 0)
            return true;
        double now = Clock.RealTime;
        if (_sfxDebounceLastPlayTime.TryGetValue(clip, out double last) && !Clock.IsRealOver(last + cooldownSeconds))
            return false;
        _sfxDebounceLastPlayTime[clip] = now;
        if (_sfxDebounceLastPlayTime.Count > RememberedClips)
            foreach ((SoundClip old, double start) in _sfxDebounceLastPlayTime)
                if (now - start > OldStartSeconds)
                    _sfxDebounceLastPlayTime.Remove(old);
        return true;
    }
}
