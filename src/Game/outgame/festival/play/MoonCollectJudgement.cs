/// <summary>What came of a press, or of a foe that reached the hero.</summary>
public enum MoonCollectJudgement
{
    None,
    Perfect,
    Good,

    /// <summary>A foe was in reach on another lane. It can't be struck any more.</summary>
    WrongDirection,

    /// <summary>No foe was in reach, but one was near.</summary>
    Empty,
    Miss,

    /// <summary>The press waits until the hero can strike again.</summary>
    Buffered,

    /// <summary>A heart has reached the hero.</summary>
    Recover,

    /// <summary>A heart was struck, and heals nobody.</summary>
    RecoveryPassed,

    /// <summary>The hero couldn't strike yet, and the press is lost.</summary>
    Recovering,

    /// <summary>The first of two strikes at a skeleton.</summary>
    Guarded,

    /// <summary>The first side of a pair.</summary>
    Paired,
}
