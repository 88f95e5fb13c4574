using System.Numerics;
using Engine;

namespace Audio.SFX;

/// <summary>One sound of a character.</summary>
public class CharacterSfxSlot
{
    public SoundClip? clip;
    public float volume = 1,
        pitch = 1;

    /// <summary>0 to be heard equally in both ears, 1 to be heard fully from its place in the room.</summary>
    public float spatialBlend;

    /// <summary>Seconds of game time.</summary>
    public float delay;

    public bool HasClip => clip is not null;

    /// <summary>False when there is nothing to play.</summary>
    public bool TryPlay(Vector2 worldPosition)
    {
        if (clip is null)
            return false;
        // Varies the pitch a little, so that a voice doesn't repeat itself. The variation comes from the clock: drawn
        // by chance, it would change the fight.
        const double Variance = 0.03,
            Turns = 37;
        float varied = pitch * (float)(1 + Variance * Math.Sin(Game.Current.Clock.Time * Turns));
        Sfx.PlayClipAt(clip, worldPosition, volume, spatialBlend, varied, delay);
        return true;
    }
}
