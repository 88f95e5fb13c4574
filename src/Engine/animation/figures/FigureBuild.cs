using System.Text.Json;

namespace Engine;

/// <summary>
/// How a family of figures moves: on two legs, as a blob, with wings. All of one build share their clips.
/// </summary>
public sealed class FigureBuild
{
    /// <summary>The number of the part that moves the whole figure, but not its shadow on the ground.</summary>
    public const int Root = 0;

    readonly Dictionary<string, int> _parts = new() { ["root"] = Root };
    readonly Dictionary<string, Clip> _clips = [];

    public FigureBuild(string json)
    {
        using JsonDocument file = JsonDocument.Parse(json);
        Name = file.RootElement.GetProperty("build").GetString() ?? throw new FormatException("A build needs a name.");
        PartNames = [.. file.RootElement.GetProperty("parts").EnumerateArray().Select(static part => part.ToString())];
        foreach (JsonProperty clip in file.RootElement.GetProperty("clips").EnumerateObject())
            try
            {
                _clips.Add(clip.Name, new Clip(clip.Name, clip.Value, NumberFor));
            }
            catch (Exception e)
                when (e is FormatException or KeyNotFoundException or InvalidOperationException or ArgumentException)
            {
                throw new FormatException($"Clip \"{clip.Name}\" of \"{Name}\": {e.Message}", e);
            }
    }

    public static Dictionary<string, FigureBuild> ReadAll(string folder) =>
        Directory.EnumerateFiles(folder, "*.json").Select(Read).ToDictionary(build => build.Name);

    public string Name { get; }
    public IReadOnlyDictionary<string, Clip> Clips => _clips;

    /// <summary>All parts that a figure of this build may have, in the order in which they are usually drawn.</summary>
    public IReadOnlyList<string> PartNames { get; }

    /// <summary>The parts that some clip moves, each with the number under which clips know it.</summary>
    public IReadOnlyDictionary<string, int> MovedParts => _parts;

    /// <summary>The number under which clips know a part, or null for one that none of them moves.</summary>
    public int? PartNumber(string part) =>
        _parts.TryGetValue(part.StartsWith("face-") ? "face" : part, out int number) ? number : null;

    static FigureBuild Read(string file)
    {
        try
        {
            return new FigureBuild(File.ReadAllText(file));
        }
        catch (Exception e)
            when (e is FormatException or JsonException or KeyNotFoundException or InvalidOperationException)
        {
            throw new FormatException($"{Path.GetFileName(file)}: {e.Message}", e);
        }
    }

    int NumberFor(string part)
    {
        if (!_parts.TryGetValue(part, out int number))
            _parts.Add(part, number = _parts.Count);
        return number;
    }
}
