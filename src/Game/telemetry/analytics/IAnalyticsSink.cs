namespace OutGame.Analytics;

/// <summary>Takes the events. When it fails, that event is lost and the game goes on.</summary>
public interface IAnalyticsSink
{
    void Write(string eventName, AnalyticsParam[] parameters);

    /// <summary>Sets a property of the player, which stays until it is set anew.</summary>
    void SetProperty(string name, string value);

    /// <summary>Ends when all that was given so far is kept, or lost.</summary>
    Task Finished { get; }
}
