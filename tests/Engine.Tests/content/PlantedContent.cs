using System.Reflection;
using Engine;

/// <summary>A content folder of its own for one test.</summary>
public sealed class PlantedContent(params Assembly[] more) : IDisposable
{
    readonly string _path = Directory.CreateTempSubdirectory("content").FullName;

    public string FullPath => _path;

    public PlantedContent With(string path, string text)
    {
        string full = Path.Combine(_path, path);
        Directory.CreateDirectory(Path.GetDirectoryName(full));
        File.WriteAllText(full, text);
        return this;
    }

    public ContentReader Reader(params IContentFormat[] formats) =>
        new(
            _path,
            [typeof(PlantedContent).Assembly, typeof(Component).Assembly, typeof(ContentRecord).Assembly, .. more],
            formats
        );

    public Content Read(params IContentFormat[] formats) => Reader(formats).Read();

    public void Dispose() => Directory.Delete(_path, true);
}
