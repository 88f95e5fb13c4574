using System.Numerics;
using Engine;

namespace Audio.SFX;

/// <summary>One sound of a character.</summary>
public class CharacterSfxSlot
{
    public SoundClip? clip;
    public float volume = 1,
        pitch = 1;

    /// <summary>0 for the same in both ears, 1 for all of its place.</summary>
    public float spatialBlend;

    /// <summary>Seconds of game time.</summary>
    public float delay;

    public bool HasClip => clip is not null;

    /// <summary>False when there is nothing to play.</summary>
    public bool TryPlay(Vector2 worldPosition)
    {
        if (clip is null)
            return false;
        // No voice sounds twice the same. By the clock, since chance belongs to the fight.
        const double Variance = 0.03,
            Turns = 37;
        float varied = pitch * (float)(1 + Variance * Math.Sin(Game.Current.Clock.Time * Turns));
        Sfx.PlayClipAt(clip, worldPosition, volume, spatialBlend, varied, delay);
        return true;
    }
}
