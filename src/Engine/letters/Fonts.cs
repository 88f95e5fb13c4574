namespace Engine;

/// <summary>
/// The fonts of a folder. `title.ttf` writes titles; `title.ja.ttf`, if there is one, comes before it in Japanese.
/// What a font lacks comes from `text.ttf`, then from `all.ttf`, which is large and only read when it is needed.
/// </summary>
public sealed class Fonts(string folder)
{
    static readonly string[] _fallbacks = ["text", "all"];

    readonly Dictionary<string, Face> _faces = [];
    readonly Dictionary<(string, string), Font> _fonts = [];

    /// <summary>The files that were read so far.</summary>
    public IEnumerable<string> Loaded => _faces.Values.Where(face => face.IsLoaded).Select(face => Path.GetFileName(face.File));

    internal Font Find(string name, string language)
    {
        if (_fonts.TryGetValue((name, language), out Font? font)) return font;
        Face[] faces = [.. _fallbacks.Prepend(name).Distinct().SelectMany(part => new[] { Open($"{part}.{language}.ttf"), Open($"{part}.ttf") }).OfType<Face>()];
        if (faces.Length == 0) throw new FileNotFoundException($"There is no font \"{name}\" in {folder}.");
        return _fonts[(name, language)] = new Font(faces);
    }

    Face? Open(string name)
    {
        if (_faces.TryGetValue(name, out Face? face)) return face;
        string file = Path.Combine(folder, name);
        return File.Exists(file) ? _faces[name] = new Face(file) : null;
    }
}
