/*
 * Writes files into a new temporary directory and makes readers over it; With returns the object
 * itself so that calls can be chained, and Dispose deletes the directory with what is in it.
 */
using System.Reflection;
using Engine;

/// <summary>A content folder of its own for one test.</summary>
public sealed class PlantedContent(params Assembly[] more) : IDisposable
{
    public string FullPath { get; } = Directory.CreateTempSubdirectory("content").FullName;

    public PlantedContent With(string path, string text)
    {
        string full = Path.Combine(FullPath, path);
        Directory.CreateDirectory(Path.GetDirectoryName(full));
        // A second text for the same path replaces the first.
        File.WriteAllText(full, text);
        return this;
    }

    public ContentReader Reader(params IContentFormat[] formats) =>
        new(
            FullPath,
            [typeof(PlantedContent).Assembly, typeof(Component).Assembly, typeof(ContentRecord).Assembly, .. more],
            formats
        );

    public Content Read(params IContentFormat[] formats) => Reader(formats).Read();

    public void Dispose() => Directory.Delete(FullPath, true);
}
