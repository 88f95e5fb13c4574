using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// The fonts of a folder. `title.ttf` writes titles. What a font lacks comes from `text.ttf`, then from the others
/// below, which are only read when they are needed. A language may have a font of its own, which comes before all
/// others.
/// </summary>
public sealed class Fonts(string folder)
{
    static readonly IReadOnlyList<string> _fallbacks = ["text", "letters", "round", "simplified", "all"];

    readonly ConcurrentDictionary<string, FontFile> _files = [];
    readonly ConcurrentDictionary<(string, string?), Font> _fonts = [];

    /// <summary>The files that were read so far.</summary>
    public IEnumerable<string> Loaded => _files.Values.Where(font => font.IsLoaded).Select(font => font.Name);

    /// <summary>Whether a language with that font of its own has a shape for it.</summary>
    public bool Has(int rune, string? own) => rune == '\n' || Find("title", own).Find(rune).Number != 0;

    internal Font Find(string name, string? own)
    {
        if (_fonts.TryGetValue((name, own), out Font? font))
            return font;
        FontFile[] files =
        [
            .. _fallbacks.Prepend(name).Prepend(own ?? name).Distinct().Select(Open).OfType<FontFile>(),
        ];
        if (files.Length == 0)
            throw new FileNotFoundException($"There is no font \"{name}\" in {folder}.");
        return _fonts[(name, own)] = new Font(files);
    }

    FontFile? Open(string name)
    {
        if (_files.TryGetValue(name, out FontFile? font))
            return font;
        string file = Path.Combine(folder, name + ".ttf");
        if (File.Exists(file))
            return _files.GetOrAdd(name, new FontFile(file));
        Log.Warning($"[letters] there is no font {file}, so others stand in");
        return null;
    }
}
