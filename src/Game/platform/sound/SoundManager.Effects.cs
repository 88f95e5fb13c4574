using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Which effects may sound, and how.</summary>
public partial class SoundManager
{
    const float MostPitchVariance = 0.3f,
        OldStartSeconds = 5;
    const int RememberedClips = 32;

    /// <summary>An effect that rises in a row does so while the next one follows within this time.</summary>
    public float rowSeconds = 0.6f;

    /// <summary>
    /// How much higher each of a row is: the five tones that sound well in any order, up to an octave.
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
            Start(clip, SfxChannel.SFX, null, 0, volumeScale);
    }

    public void PlaySFX(SoundClip clip, Vector2 worldPosition, float volumeScale = 1, float spatialBlend = 1)
    {
        if (CanPlay(SfxChannel.SFX))
            Start(clip, SfxChannel.SFX, worldPosition, spatialBlend, volumeScale);
    }

    public bool PlaySFXDebounced(
        SoundClip? clip,
        Vector2 worldPosition,
        float cooldownSeconds,
        float volumeScale = 1,
        float spatialBlend = 1
    )
    {
        if (clip is null || !CanPlay(SfxChannel.SFX) || !IsRested(clip, cooldownSeconds))
            return false;
        Start(clip, SfxChannel.SFX, worldPosition, spatialBlend, volumeScale);
        return true;
    }

    /// <param name="delay">In game time.</param>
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
            Start(clip, SfxChannel.SFX, worldPosition, spatialBlend, volume, pitch);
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
            StopAllSfx();
    }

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
        if (!CanPlay(channel))
            return;

        double now = Clock.RealTime;
        if (
            entry.minRetriggerInterval > 0
            && _sfxLastPlayTime.TryGetValue(id, out double last)
            && !Clock.IsRealOver(last + entry.minRetriggerInterval)
        )
            return;
        float variance = Math.Min(entry.pitchVariance, MostPitchVariance);
        float pitch = variance > 0 ? Game.Of<IChance>().Between(1 - variance, 1 + variance) : 1;
        bool isCounted = entry.maxPolyphony > 0;
        if (isCounted && CountOf(id) >= entry.maxPolyphony)
            return;
        // Only now: a sound that was refused holds up no other.
        if (entry.minRetriggerInterval > 0)
            _sfxLastPlayTime[id] = now;
        if (entry.risesInRow)
            pitch *= PitchInRow(id, now);

        float volume = (entry.volume > 0 ? entry.volume : soundDatabase.DefaultVolume) * volumeScale;
        Vector2? place = channel == SfxChannel.SFX ? worldPosition : null;
        Start(
            entry.clip!, // Entries without one aren't found.
            channel,
            place,
            place is null ? 0 : entry.spatialBlend,
            volume,
            pitch,
            isCounted ? id : SfxId.None
        );
    }

    float PitchInRow(SfxId id, double now)
    {
        int length =
            _rows.TryGetValue(id, out var row) && !Clock.IsRealOver(row.Last + rowSeconds) ? row.Length + 1 : 0;
        _rows[id] = (now, length);
        return MathF.Pow(2, rowHalfTones[Math.Min(length, rowHalfTones.Length - 1)] / 12f);
    }

    bool IsRested(SoundClip clip, float cooldownSeconds)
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
