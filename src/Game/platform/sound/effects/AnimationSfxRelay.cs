using Engine;

namespace Audio.SFX;

/// <summary>
/// Plays sound effects by names that an animation calls. No figure of the game uses this: their animations call an
/// <see cref="AnimationSoundEventDispatcher"/>.
/// </summary>
public sealed class AnimationSfxRelay : Component
{
    public Slot[] slots = [];

    public void PlaySlot(string name) => TryPlay(name);

    /// <summary>Does nothing for a place without a slot.</summary>
    public void PlaySlotIndex(int index)
    {
        if (index >= 0 && index < slots.Length)
            Play(slots[index]);
    }

    /// <summary>Whether there is such a slot.</summary>
    public bool TryPlay(string name)
    {
        if (name == "" || Array.Find(slots, slot => slot.slotName == name) is not { } found)
            return false;
        Play(found);
        return true;
    }

    void Play(Slot slot)
    {
        if (slot.play2D)
            Sfx.Play(slot.sfxId, slot.volumeScale > 0 ? slot.volumeScale : 1);
        else
            Sfx.PlayAt(slot.sfxId, Object.Position);
    }

    public sealed class Slot
    {
        public required string slotName;
        public SfxId sfxId;

        /// <summary>Without a place in the world; only then the scale counts.</summary>
        public bool play2D;
        public float volumeScale;
    }
}
