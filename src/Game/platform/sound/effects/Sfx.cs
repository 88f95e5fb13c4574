using System.Numerics;
using Engine;

namespace Audio.SFX;

/// <summary>Plays a sound effect and forgets it.</summary>
public static class Sfx
{
    public static void Play(SfxId id) => Play(id, 1);

    public static void Play(SfxId id, float volumeScale) => SoundManager.Instance.PlaySfx(id, volumeScale);

    public static void PlayAt(SfxId id, Vector2 worldPosition) => SoundManager.Instance.PlaySfx(id, worldPosition);

    /// <summary>Plays the sound with the volume of the screens, whatever channel it usually has.</summary>
    public static void PlayUI(SfxId id) => SoundManager.Instance.PlaySfxOnChannel(id, SfxChannel.UI);

    /// <param name="spatialBlend">
    /// 0 to be heard equally in both ears, 1 to be heard fully from its place in the room.
    /// </param>
    /// <param name="delay">In seconds of game time.</param>
    public static void PlayClipAt(
        SoundClip? clip,
        Vector2 worldPosition,
        float volume = 1,
        float spatialBlend = 0,
        float pitch = 1,
        float delay = 0
    )
    {
        if (clip is not null)
            SoundManager.Instance.PlayRawClipAt(clip, worldPosition, volume, spatialBlend, pitch, delay);
    }
}
