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
