using System.Numerics;

namespace Engine;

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
