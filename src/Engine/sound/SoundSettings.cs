using System.Numerics;

namespace Engine;

/// <summary>How a source wants to be heard. The sound thread goes by a copy of it.</summary>
struct SoundSettings
{
    public float Volume,
        Pitch,
        PlaceShare;
    public Vector2 Place;
    public bool Loop,
        IsPaused;
    public SoundGroup Group;
    public SoundFilter? Filter;
}
