namespace OutGame.Ads;

/// <summary>What came of an advertisement that pays.</summary>
public enum AdEnd
{
    /// <summary>The advertisement was watched to its end.</summary>
    Rewarded,
    LeftEarly,

    /// <summary>No advertisement could be shown.</summary>
    Failed,
}
