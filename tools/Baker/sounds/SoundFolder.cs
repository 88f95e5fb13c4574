using System.Text.Json;

/// <summary>All recipes of content/sounds. Every mistake is found before anything is made.</summary>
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
                SoundFamily family = JsonSerializer.Deserialize<SoundFamily>(File.ReadAllText(file), _json)
                    ?? throw new JsonException("The file is empty.");
                families.Add((name, family));
                if (family.loudness is not null)
                    continue;
                foreach ((string part, SoundRecipe recipe) in family.sounds)
                    if (!parts.TryAdd(part, recipe))
                        mistakes.Add($"{name}.json: there is another part named \"{part}\".");
            }
            catch (JsonException wrong)
            {
                mistakes.Add($"{name}.json, line {wrong.LineNumber + 1}: {wrong.Message}");
            }
        }
        foreach ((string name, SoundFamily family) in families)
        {
            if (family.voice.vowel == "own" || !Sources.CanSay(family.voice.vowel))
                mistakes.Add($"{name}.json: \"{family.voice.vowel}\" can't be said.");
            foreach ((string sound, SoundRecipe recipe) in family.sounds)
            foreach (Layer layer in recipe.layers)
                if (Mistake(layer) is { } mistake)
                    mistakes.Add($"{name}.json, {sound}: {mistake}");
        }
    }

    /// <summary>The same for everything that decides how it sounds, however the file is laid out.</summary>
    public static string TextOf(object recipe) => JsonSerializer.Serialize(recipe, _json);

    string? Mistake(Layer layer) =>
        layer.make is null == layer.use is null ? "a layer needs either \"make\" or \"use\"."
        : layer.use is { } other && !parts.ContainsKey(other) ? $"there is no part \"{other}\"."
        : layer.use is { } part && !Ends(part, 8) ? $"\"{part}\" uses itself."
        : layer.make is { } make && !Sources.Knows(make) ? $"nothing is made of \"{make}\"."
        : !Sources.CanSay(layer.vowels) ? $"\"{layer.vowels}\" can't be said."
        : layer.make is not (null or "noise" or "voice") && layer.pitch is null ? $"{layer.make} needs a pitch."
        : layer.attack <= 0 || layer.fade <= 0 ? "attack and fade must be longer than nothing."
        : null;

    /// <summary>False for parts that take each other in for ever.</summary>
    bool Ends(string part, int depth) =>
        !parts.TryGetValue(part, out SoundRecipe? recipe)
        || depth > 0 && recipe.layers.All(layer => layer.use is null || Ends(layer.use, depth - 1));
}
