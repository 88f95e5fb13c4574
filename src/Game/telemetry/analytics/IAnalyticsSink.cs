namespace OutGame.Analytics;

/// <summary>Where events end up. It may fail: that event is lost then, and the game goes on.</summary>
public interface IAnalyticsSink
{
    void Write(string eventName, AnalyticsParam[] parameters);

    /// <summary>Of the player, until it is set anew.</summary>
    void SetProperty(string name, string value);

    /// <summary>Ends when all that was given so far is kept, or lost.</summary>
    Task Finished { get; }
}
