using Engine;

/// <summary>Keeps what was logged, so that a test can ask for it.</summary>
public sealed class TestLog : ILog
{
    public List<string> Errors { get; } = [];
    public List<string> Warnings { get; } = [];

    public void Info(string text) { }
    public void Warning(string text) => Warnings.Add(text);
    public void Error(string text, Exception? exception) => Errors.Add(exception is null ? text : $"{text}: {exception.Message}");
}
