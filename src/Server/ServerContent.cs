using System.Reflection;
using Engine;

namespace Server;

/// <summary>What the server reads of the content: rules and prices, and of the campaign as much as it must count with.</summary>
public static class ServerContent
{
    /// <param name="folder">Left out, the game's own.</param>
    /// <exception cref="InvalidDataException">It has mistakes.</exception>
    public static Content Read(string? folder = null)
    {
        Content content = new ContentReader(folder ?? ContentFolder.Find(), [Assembly.GetExecutingAssembly(), typeof(ContentRecord).Assembly]) { SkipsUnknown = true }.Read();
        return content.Mistakes.Count == 0 ? content : throw new InvalidDataException("The content is wrong:\n" + string.Join("\n", content.Mistakes));
    }
}
