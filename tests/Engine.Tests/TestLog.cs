using Engine;

/// <summary>Keeps what was logged, so that a test can ask for it.</summary>
public sealed class TestLog : ILog
{
    public List<string> Errors { get; } = [];
    public List<string> Warnings { get; } = [];

    /// <summary>Where each of the errors came from.</summary>
    public List<string?> Places { get; } = [];

    /// <summary>Hears what is only told, which no list keeps.</summary>
    public Action<string>? Told { get; set; }

    public void Info(string text) => Told?.Invoke(text);

    public void Warning(string text) => Warnings.Add(text);

    public void Error(string text, Exception? exception)
    {
        Errors.Add(exception is null ? text : $"{text}: {exception.Message}");
        Places.Add(exception?.StackTrace);
    }
}
