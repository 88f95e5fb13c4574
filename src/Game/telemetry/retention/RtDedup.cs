namespace OutGame.Analytics;

/// <summary>How often the same may be told.</summary>
public enum RtDedup
{
    None = 0,
    Session = 1,
    Visit = 2,
}
