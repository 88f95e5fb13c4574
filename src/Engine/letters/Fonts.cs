using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// The fonts of a folder. `title.ttf` writes titles; `title.ja.ttf`, if there is one, comes before it in Japanese.
/// What a font lacks comes from `text.ttf`, then from the others below, which are only read when they are needed.
/// </summary>
public sealed class Fonts(string folder)
{
    static readonly IReadOnlyList<string> _fallbacks = ["text", "letters", "east", "all"];

    readonly ConcurrentDictionary<string, FontFile> _files = [];
    readonly ConcurrentDictionary<(string, string), Font> _fonts = [];

    /// <summary>The files that were read so far.</summary>
    public IEnumerable<string> Loaded => _files.Values.Where(font => font.IsLoaded).Select(font => font.Name);

    /// <summary>Whether that language has a shape for it, in titles as in other texts.</summary>
    public bool Has(int rune, string language) => rune == '\n' || Find("title", language).Find(rune).Number != 0;

    internal Font Find(string name, string language)
    {
        if (_fonts.TryGetValue((name, language), out Font? font)) return font;
        FontFile[] files = [.. _fallbacks.Prepend(name).Distinct().SelectMany(part => new[] { Open($"{part}.{language}.ttf"), Open($"{part}.ttf") }).OfType<FontFile>()];
        if (files.Length == 0) throw new FileNotFoundException($"There is no font \"{name}\" in {folder}.");
        return _fonts[(name, language)] = new Font(files);
    }

    FontFile? Open(string name)
    {
        string file = Path.Combine(folder, name);
        return _files.TryGetValue(name, out FontFile? font) ? font : File.Exists(file) ? _files.GetOrAdd(name, new FontFile(file)) : null;
    }
}
