using Engine;

namespace Audio.BGM;

/// <summary>A track as a state of the music wants it. Times in seconds.</summary>
public readonly record struct BgmEntry(SoundClip? clip, float volume, bool loop, float fadeIn, float fadeOut)
{
    public static BgmEntry Empty => default;
    public bool IsValid => clip is not null;
}
