/// <summary>How a frame is won.</summary>
public enum ProfileFrameUnlockRule
{
    AlwaysUnlocked = 0,
    AdRemovalActive = 1,

    /// <summary>The highest rank of adventurers.</summary>
    TranscendentGroup = 2,
    ClassicChallengeStage15 = 3,

    /// <summary>The server has given it, such as for a place in a season.</summary>
    ServerOwned = 4,
}
