namespace Audio.BGM;

/// <summary>Where an event of the music happened.</summary>
/// <param name="FadeOverride">Seconds, in place of the track's own fades.</param>
/// <param name="ForceRestart">From the beginning, even when the track plays already.</param>
public readonly record struct BgmContext(
    RoomType RoomType,
    StageType StageType,
    float? FadeOverride = null,
    bool ForceRestart = false
);
