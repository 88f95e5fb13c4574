using OutGame.Analytics;

/// <summary>Listens to what the game tells, in place of the file on the disk.</summary>
public sealed class ToldEvents : IAnalyticsSink
{
    readonly List<ToldEvent> _events = [];

    public IReadOnlyList<ToldEvent> Events => _events;
    public IEnumerable<string> Names => _events.Select(static one => one.Name);

    /// <summary>Nothing can be written any more.</summary>
    public bool IsBroken { get; set; }

    public Task Finished => Task.CompletedTask;

    public void Write(string eventName, AnalyticsParam[] parameters)
    {
        if (IsBroken)
            throw new IOException("Nobody listens.");
        _events.Add(new(eventName, parameters));
    }

    public void SetProperty(string name, string value) => Write("user_property", [AnalyticsParam.Of(name, value)]);

    public IEnumerable<ToldEvent> Of(string name) => _events.Where(one => one.Name == name);

    public void Forget() => _events.Clear();
}

public sealed record ToldEvent(string Name, IReadOnlyList<AnalyticsParam> Parameters)
{
    /// <summary>As text; null when it tells nothing of the kind.</summary>
    public string? this[string parameter] =>
        Parameters.Where(one => one.Name == parameter).Select(static one => one.ToDebugString()).FirstOrDefault();

    public override string ToString() =>
        $"{Name}({string.Join(", ", Parameters.Select(static one => $"{one.Name}={one.ToDebugString()}"))})";
}
