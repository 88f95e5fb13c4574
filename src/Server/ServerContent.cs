using System.Reflection;

namespace Server;

/// <summary>
/// Reads the part of the content that the server needs: rules, prices, and the campaign as far as rewards depend on it.
/// </summary>
public static class ServerContent
{
    /// <exception cref="InvalidDataException">The content has mistakes.</exception>
    public static Content Read() => Read(ContentFolder.Find());

    /// <inheritdoc cref="Read()"/>
    public static Content Read(string folder)
    {
        Content content = new ContentReader(
            folder,
            [Assembly.GetExecutingAssembly(), typeof(ContentRecord).Assembly],
            new TemplateEntries()
        )
        {
            SkipsUnknown = true,
        }.Read();
        return content.Mistakes.Count == 0
            ? content
            : throw new InvalidDataException("The content is wrong:\n" + string.Join("\n", content.Mistakes));
    }
}
