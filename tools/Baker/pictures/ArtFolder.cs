/*
 * Loads the index of all art and finds the pictures that a command means. The constructor lists
 * the drawings, then adds recolours, slices and builds, while ArtMistakes gathers what is wrong,
 * so that one exception tells all of it and no half-read folder is handed out. The drawings
 * themselves are only listed here; their text is read when a SourcePicture is asked for it. Select
 * then answers from the finished list through Find and In.
 */
using System.Text.Json;
using Engine;

/// <summary>The folder in which all pictures, colours and clips are drawn.</summary>
sealed class ArtFolder
{
    static readonly JsonDocumentOptions _relaxed = new()
    {
        CommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
    };

    public ArtFolder(string path)
    {
        // Made absolute because NameOf and Find compare it with full paths.
        Folder = Path.GetFullPath(path);
        // Keyed by name, so that recolours can find their picture and a name used twice is
        // noticed. Ordinal order is the same on each machine.
        Dictionary<string, SourcePicture> pictures = Directory
            .EnumerateFiles(Folder, "*.svg", SearchOption.AllDirectories)
            .Order(StringComparer.Ordinal)
            .ToDictionary(NameOf, file => new SourcePicture(NameOf(file), file));
        var mistakes = new ArtMistakes();
        ReadRecolours(mistakes, pictures);
        ReadSlices(mistakes);
        ReadBuilds(mistakes);
        mistakes.ThrowIfAny();
        // Taken only after ReadRecolours has added its variants, so they are sorted in among the
        // drawn pictures.
        Pictures = [.. pictures.Values.OrderBy(picture => picture.Name, StringComparer.Ordinal)];
    }

    public string Folder { get; }
    public string RecoloursFile => Path.Combine(Folder, "recolours.json");
    public IReadOnlyList<SourcePicture> Pictures { get; }

    /// <summary>How figures move.</summary>
    public Dictionary<string, FigureBuild> Builds { get; } = [];

    /// <summary>Where the frames of screens are cut.</summary>
    public Dictionary<string, Slices> Slices { get; } = [];

    /// <summary>The folder of the checkout in which the command is given.</summary>
    public static ArtFolder Find() => new(Path.Combine(Checkout.Find(), "content", "art"));

    /// <summary>
    /// The file enemies/ice-slime.svg in this folder becomes "enemies/ice-slime", with forward
    /// slashes on Windows too.
    /// </summary>
    public string NameOf(string file) =>
        Path.ChangeExtension(Path.GetRelativePath(Folder, file), null).Replace('\\', '/');

    /// <summary>
    /// The pictures that are meant by files, folders, or names such as "ice-slime" and "enemies/ice-slime". Without any
    /// word, all there are.
    /// </summary>
    public List<SourcePicture> Select(IReadOnlyList<string> wanted)
    {
        if (wanted.Count == 0)
            return [.. Pictures];
        var found = new List<SourcePicture>();
        foreach (string word in wanted)
        {
            List<SourcePicture> some = Find(word);
            if (some.Count == 0)
                throw new FormatException($"There is no picture, file or folder \"{word}\".");
            found.AddRange(some);
        }
        // Words may overlap, as a folder and a picture in it do; each picture is still given once.
        return [.. found.Distinct()];
    }

    /// <summary>
    /// Searches the text for colours instead of parsing it, so the shape of the JSON does not
    /// matter. In lower case, #FFF6E0 and #fff6e0 are one entry.
    /// </summary>
    public IReadOnlySet<string> ReadPalette() =>
        SourcePicture
            .Colour()
            .Matches(File.ReadAllText(Path.Combine(Folder, "palette.json")))
            .Select(c => c.Value.ToLowerInvariant())
            .ToHashSet();

    /// <summary>
    /// Tries a folder, then a file, then a name, so a folder wins over a picture of the same name.
    /// An empty list leaves the error to Select.
    /// </summary>
    List<SourcePicture> Find(string word)
    {
        string full = Path.GetFullPath(word);
        if (new[] { full, Path.Combine(Folder, word) }.FirstOrDefault(Directory.Exists) is { } folder)
            return In(folder);
        // Recolours share the file of their picture, so only the one without a variant is meant by
        // a path.
        if (File.Exists(full))
            return [Pictures.FirstOrDefault(p => p.Variant is null && p.File == full) ?? Outside(full)];
        // The slash keeps "slime" from finding "enemies/ice-slime". One short name can fit
        // pictures in several folders.
        return [.. Pictures.Where(p => p.Name == word || p.Name.EndsWith("/" + word, StringComparison.Ordinal))];
    }

    List<SourcePicture> In(string folder)
    {
        // The slash at the end keeps "enemies" from also taking a folder whose name merely starts
        // so. The art folder itself comes out as "./".
        string inside = Path.GetRelativePath(Folder, folder).Replace('\\', '/') + "/";
        if (inside == "./")
            return [.. Pictures];
        // Chosen by name and not by file, so recolours that are named into this folder come along.
        if (!inside.StartsWith("../", StringComparison.Ordinal))
            return [.. Pictures.Where(p => p.Name.StartsWith(inside, StringComparison.Ordinal))];
        return
        [
            .. Directory
                .EnumerateFiles(folder, "*.svg", SearchOption.AllDirectories)
                .Order(StringComparer.Ordinal)
                .Select(Outside),
        ];
    }

    /// <summary>
    /// From "enemies/ice-slime", the short name "fire-slime" becomes "enemies/fire-slime". An entry
    /// may also start from a recolour above it: it gets the same file, but its own variant takes
    /// the place of the other.
    /// </summary>
    void ReadRecolours(ArtMistakes mistakes, Dictionary<string, SourcePicture> pictures) =>
        ReadEntries(mistakes, RecoloursFile, recolour =>
        {
            string from = recolour.Value.GetProperty("picture").GetString() ?? "";
            if (!pictures.TryGetValue(from, out SourcePicture? drawn))
                throw new FormatException($"there is no picture \"{from}\"");
            // A short name lies in the folder of the picture that it is made from.
            string name = recolour.Name.Contains('/')
                ? recolour.Name
                : from[..(from.LastIndexOf('/') + 1)] + recolour.Name;
            if (!pictures.TryAdd(name, drawn with { Name = name, Variant = ReadVariant(recolour.Value) }))
                throw new FormatException($"there are two pictures \"{name}\"");
        });

    void ReadSlices(ArtMistakes mistakes) => ReadEntries(mistakes, Path.Combine(Folder, "ui", "slices.json"), slices =>
        {
            // Runs only for entries that are objects. A missing side throws, and ReadEntries notes
            // it under the name of the entry.
            float Side(string name) => slices.Value.GetProperty(name).GetSingle();
            // The file also tells its readers, in words, what the numbers are.
            if (slices.Value.ValueKind == JsonValueKind.Object)
                Slices[slices.Name.Contains('/') ? slices.Name : "ui/" + slices.Name] = new(
                    Side("left"),
                    Side("top"),
                    Side("right"),
                    Side("bottom")
                );
        });

    void ReadBuilds(ArtMistakes mistakes)
    {
        // Each file has its own Try, so a broken one does not hide mistakes in the next.
        foreach (string file in Directory.EnumerateFiles(Path.Combine(Folder, "clips"), "*.json"))
            mistakes.Try(file, null, () =>
            {
                var build = new FigureBuild(File.ReadAllText(file));
                // The key is the name that the build gives itself, not that of the file. Add
                // throws when two share it, which is gathered as a mistake.
                Builds.Add(build.Name, build);
            });
    }

    /// <summary>
    /// The outer Try catches a file that cannot be parsed, the inner one a single bad entry, after
    /// which the next is read. The document is disposed at the end, so read must not keep any
    /// JsonElement.
    /// </summary>
    static void ReadEntries(ArtMistakes mistakes, string file, Action<JsonProperty> read) =>
        mistakes.Try(file, null, () =>
        {
            using JsonDocument all = JsonDocument.Parse(File.ReadAllText(file), _relaxed);
            foreach (JsonProperty entry in all.RootElement.EnumerateObject())
                mistakes.Try(file, entry.Name, () => read(entry));
        });

    static Variant ReadVariant(JsonElement recolour)
    {
        // A missing list counts as empty, so a recolour names only what it changes.
        string[] Ids(string name) =>
            recolour.TryGetProperty(name, out JsonElement ids)
                ? [.. ids.EnumerateArray().Select(id => id.GetString() ?? "")]
                : [];
        // Keys are in lower case because SourcePicture looks colours up that way. Two keys that
        // differ only in case make ToDictionary throw.
        Dictionary<string, string> colours = recolour.TryGetProperty("colours", out JsonElement pairs)
            ? pairs
                .EnumerateObject()
                .ToDictionary(
                    pair => pair.Name.ToLowerInvariant(),
                    pair => $"{pair.Value.GetString()}".ToLowerInvariant()
                )
            : [];
        return new Variant(colours, Ids("hide"), Ids("show"));
    }

    /// <summary>
    /// The name has no folder, so two such pictures can share it; their files still tell them apart
    /// in Select.
    /// </summary>
    static SourcePicture Outside(string file) => new(Path.GetFileNameWithoutExtension(file), file);
}
