using Engine;

namespace Audio.BGM;

/// <summary>A track, and how a state of the music plays it. Times are in seconds.</summary>
public readonly record struct BgmEntry(SoundClip? clip, float volume, bool loop, float fadeIn, float fadeOut)
{
    public static BgmEntry Empty => default;
    public bool IsValid => clip is not null;
}
