using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

/// <summary>
/// All recipes of content/sounds, or of the instruments in content/music. Every mistake is found before anything is
/// made.
/// </summary>
sealed class SoundFolder
{
    static readonly JsonSerializerOptions _json = new()
    {
        IncludeFields = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        UnmappedMemberHandling = System.Text.Json.Serialization.JsonUnmappedMemberHandling.Disallow,
    };

    public readonly List<(string Name, SoundFamily Family)> families = [];
    public readonly Dictionary<string, SoundRecipe> parts = [];
    public readonly List<string> mistakes = [];

    public SoundFolder(string folder)
    {
        foreach (
            string file in Directory
                .GetFiles(folder, "*.json", SearchOption.AllDirectories)
                .Order(StringComparer.Ordinal)
        )
        {
            string name = Path.GetRelativePath(folder, file).Replace('\\', '/')[..^".json".Length];
            try
            {
                Add(name, File.ReadAllText(file));
            }
            catch (JsonException wrong)
            {
                mistakes.Add($"{name}.json, line {wrong.LineNumber + 1}: {wrong.Message}");
            }
        }
        // Only now, since layers may use parts of any file.
        foreach ((string name, SoundFamily family) in families)
            Check(name, family);
    }

    /// <summary>A text that changes with whatever decides how something sounds, however its file is laid out.</summary>
    public static string TextOf(object recipe) => JsonSerializer.Serialize(recipe, _json);

    /// <summary>What the index remembers of these texts.</summary>
    public static string Hash(params string[] texts) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(string.Join('\n', texts))))[..16];

    void Add(string name, string text)
    {
        SoundFamily family = JsonSerializer.Deserialize<SoundFamily>(text, _json)
            ?? throw new JsonException("The file is empty.");
        families.Add((name, family));
        // The sounds of a family without loudness are parts for others.
        if (family.loudness is not null)
            return;
        foreach ((string part, SoundRecipe recipe) in family.sounds)
            if (!parts.TryAdd(part, recipe))
                mistakes.Add($"{name}.json: there is another part named \"{part}\".");
    }

    void Check(string name, SoundFamily family)
    {
        if (!Voice.IsVowel(family.voice.vowel))
            mistakes.Add($"{name}.json: \"{family.voice.vowel}\" can't be said.");
        foreach ((string sound, SoundRecipe recipe) in family.sounds)
        foreach (Layer layer in recipe.layers)
            if (Mistake(layer) is { } mistake)
                mistakes.Add($"{name}.json, {sound}: {mistake}");
    }

    string? Mistake(Layer layer)
    {
        if (layer.make is null == layer.use is null)
            return "a layer needs either \"make\" or \"use\".";
        if (layer.use is { } part && !parts.ContainsKey(part))
            return $"there is no part \"{part}\".";
        if (layer.use is { } user && UsesItself(user, []))
            return $"\"{user}\" uses itself.";
        if (layer.make is { } make && !Sources.Knows(make))
            return $"nothing is made of \"{make}\".";
        if (!Voice.CanSay(layer.vowels))
            return $"\"{layer.vowels}\" can't be said.";
        if (layer.make is not (null or "noise" or "voice") && layer.pitch is null)
            return $"{layer.make} needs a pitch.";
        return layer.attack <= 0 || layer.fade <= 0 ? "attack and fade must be longer than nothing." : null;
    }

    /// <summary>Whether it is made of parts that take each other in for ever.</summary>
    /// <param name="around">The parts that are being looked into.</param>
    bool UsesItself(string part, HashSet<string> around)
    {
        // A missing part is told as a mistake of its own.
        if (!parts.TryGetValue(part, out SoundRecipe? recipe))
            return false;
        if (!around.Add(part))
            return true;
        bool isEndless = recipe.layers.Any(layer => layer.use is { } inner && UsesItself(inner, around));
        around.Remove(part);
        return isEndless;
    }
}
