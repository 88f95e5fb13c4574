namespace Engine;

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
