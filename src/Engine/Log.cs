namespace Engine;

public interface ILog
{
    void Info(string text);
    void Warning(string text);
    void Error(string text, Exception? exception);
}

/// <summary>
/// Writes to the log of the running game. One line for each event, with the area in brackets in front.
/// </summary>
public static class Log
{
    static ILog Target => Game.Running?.LogTarget ?? new ConsoleLog();

    public static void Info(string text) => Target.Info(text);

    public static void Warning(string text) => Target.Warning(text);

    public static void Error(string text, Exception? exception = null) => Target.Error(text, exception);
}

public sealed class ConsoleLog : ILog
{
    public void Info(string text) => Write(Console.Out, text);

    public void Warning(string text) => Write(Console.Error, "warning: " + text);

    public void Error(string text, Exception? exception) =>
        Write(Console.Error, $"error: {text}{(exception is null ? "" : "\n" + exception)}");

    /// <summary>A full disk or a closed pipe costs the line, never the game.</summary>
    static void Write(TextWriter to, string text)
    {
        try
        {
            to.WriteLine(text);
        }
        catch (Exception problem)
            when (problem is IOException or UnauthorizedAccessException or ObjectDisposedException) { }
    }
}
