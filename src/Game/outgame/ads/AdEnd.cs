namespace OutGame.Ads;

/// <summary>What came of an advertisement that pays.</summary>
public enum AdEnd
{
    /// <summary>It was watched to its end.</summary>
    Rewarded,
    LeftEarly,

    /// <summary>There was nothing to watch.</summary>
    Failed,
}
