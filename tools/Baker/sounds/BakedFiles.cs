using System.Text.Json;

/// <summary>
/// A folder of made files with the index that the game reads. Each entry knows what its file was made from.
/// </summary>
sealed class BakedFiles<T>(string folder, string ending)
    where T : class, IBaked
{
    static readonly JsonSerializerOptions _json = new()
    {
        WriteIndented = true,
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
    };

    readonly string _index = Path.Combine(folder, "index.json");
    Dictionary<string, T> _before = [];

    public void Read()
    {
        try
        {
            if (File.Exists(_index))
                _before = JsonSerializer.Deserialize<Dictionary<string, T>>(File.ReadAllText(_index), _json) ?? [];
        }
        catch (JsonException)
        {
            // Without a readable index all files are made anew.
        }
    }

    /// <summary>Where a file is to be written. It may lie in a folder below, which is there then.</summary>
    public string MakePlace(string name)
    {
        var file = new FileInfo(FileOf(name));
        file.Directory!.Create(); // Every file lies in one.
        return file.FullName;
    }

    /// <summary>
    /// The entry of a file that can stay; null when it must be made anew. A file newer than the index comes from a bake
    /// that was stopped, and from a recipe that the index doesn't know.
    /// </summary>
    public T? Unchanged(string name, string hash) =>
        _before.TryGetValue(name, out T? old)
        && old.Hash == hash
        && File.Exists(FileOf(name))
        && File.GetLastWriteTimeUtc(FileOf(name)) <= File.GetLastWriteTimeUtc(_index)
            ? old
            : null;

    /// <summary>
    /// Writes the index, and deletes files that no recipe makes any more. It comes last, because the index says that
    /// all files are complete.
    /// </summary>
    public void Write(IEnumerable<KeyValuePair<string, T>> index)
    {
        Directory.CreateDirectory(folder);
        Dictionary<string, T> now = index.ToDictionary();
        HashSet<string> kept = [.. now.Keys.Select(FileOf)];
        foreach (string file in Directory.GetFiles(folder, "*" + ending, SearchOption.AllDirectories))
            if (!kept.Contains(Path.GetFullPath(file)))
                File.Delete(file);
        SharedFiles.Put(_index, file => JsonSerializer.Serialize(file, now, _json));
    }

    string FileOf(string name) => Path.GetFullPath(Path.Combine(folder, name + ending));
}

interface IBaked
{
    string Hash { get; }
}
