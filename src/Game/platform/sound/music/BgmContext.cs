namespace Audio.BGM;

/// <summary>Where an event happened, and how the track that follows it begins.</summary>
/// <param name="FadeOverride">In seconds; replaces the fades of the track.</param>
/// <param name="ForceRestart">Whether the track begins anew even if it is playing already.</param>
public readonly record struct BgmContext(
    RoomType RoomType,
    StageType StageType,
    float? FadeOverride = null,
    bool ForceRestart = false
);
