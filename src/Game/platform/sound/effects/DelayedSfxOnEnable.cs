using Engine;

namespace Audio.SFX;

/// <summary>
/// Plays a sound each time its object appears, unless the object is gone again before the delay is over.
/// </summary>
public sealed class DelayedSfxOnEnable : Component
{
    public SfxId sfxId;

    /// <summary>Played instead of <see cref="sfxId"/>, for sounds that only content knows.</summary>
    public SoundClip? clip;

    /// <summary>Seconds of game time.</summary>
    public float delay;

    protected override void Enabled()
    {
        if (delay > 0)
            After(delay, Play);
        else
            Play();
    }

    void Play()
    {
        const float SpatialBlend = 0.6f;
        if (clip is not null)
            Sfx.PlayClipAt(clip, Object.Position, spatialBlend: SpatialBlend);
        else
            Sfx.PlayAt(sfxId, Object.Position);
    }
}
