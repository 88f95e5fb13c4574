using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

/// <summary>Makes the sound files of the game from their recipes. What did not change since the last time stays.</summary>
static class SoundBake
{
    static readonly JsonSerializerOptions Json = new()
    {
        WriteIndented = true,
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        DefaultIgnoreCondition = System.Text.Json.Serialization.JsonIgnoreCondition.WhenWritingNull,
    };

    public static int Run()
    {
        var time = Stopwatch.StartNew();
        string root = Repository();
        string baked = Directory.CreateDirectory(Path.Combine(root, "artifacts", "baked")).FullName;
        using FileStream alone = WaitForOthers(Path.Combine(baked, "baking-sounds"));
        var folder = new SoundFolder(Path.Combine(root, "content", "sounds"));
        if (folder.mistakes.Count > 0)
        {
            foreach (string mistake in folder.mistakes) Console.Error.WriteLine($"content/sounds/{mistake}");
            return 1;
        }
        (int all, int made) = BakeEffects(folder, Path.Combine(baked, "sounds"), ProgramText(root, SearchOption.TopDirectoryOnly));
        Console.WriteLine($"Sounds: {all}, {made} of them made anew, in {time.ElapsedMilliseconds} ms");
        return 0;
    }

    static (int All, int Made) BakeEffects(SoundFolder folder, string output, string program)
    {
        Dictionary<string, BakedSound> before = ReadIndex<BakedSound>(output);
        var synthesiser = new Synthesiser(folder.parts);
        string parts = program + SoundFolder.TextOf(folder.parts);
        int made = 0;
        var sounds =
            from member in folder.families
            where member.Family.loudness is not null
            from sound in member.Family.sounds
            // Effects are named by what plays them, voices also by who speaks.
            select (Name: member.Name.Contains('/') ? $"{member.Name[(member.Name.LastIndexOf('/') + 1)..]}/{sound.Key}" : sound.Key, member, Recipe: sound.Value);
        KeyValuePair<string, BakedSound>[] index = [.. sounds.AsParallel().AsOrdered().Select(sound =>
        {
            (string name, (string familyName, SoundFamily family), SoundRecipe recipe) = sound;
            double loudness = family.loudness!.Value + recipe.louder;
            string hash = Hash(parts, SoundFolder.TextOf(recipe), SoundFolder.TextOf(family.voice), $"{loudness}");
            string file = Path.Combine(output, name + ".wav");
            if (!before.TryGetValue(name, out BakedSound? old) || old.Hash != hash || !File.Exists(file))
            {
                float[] samples = Mastering.Finish(synthesiser.Render(recipe, family.voice), loudness);
                Directory.CreateDirectory(Path.GetDirectoryName(file)!);
                using FileStream wav = File.Create(file);
                WavFile.Write(wav, samples);
                old = new BakedSound { Seconds = Math.Round((double)samples.Length / Synthesiser.Rate, 3) };
                Interlocked.Increment(ref made);
            }
            PlaySettings own = recipe.play ?? new(), shared = family.play;
            return KeyValuePair.Create(name, new BakedSound
            {
                Family = familyName,
                Seconds = old.Seconds,
                Channel = own.channel ?? shared.channel ?? "SFX",
                Volume = own.volume ?? shared.volume ?? 1,
                PitchVariance = own.pitchVariance ?? shared.pitchVariance ?? 0,
                MaxPolyphony = own.maxPolyphony ?? shared.maxPolyphony ?? 0,
                MinRetriggerInterval = own.minRetriggerInterval ?? shared.minRetriggerInterval ?? 0,
                SpatialBlend = own.spatialBlend ?? shared.spatialBlend ?? 0,
                Hash = hash,
            });
        })];
        WriteIndex(output, index, "*.wav");
        return (index.Length, made);
    }

    static Dictionary<string, T> ReadIndex<T>(string output)
    {
        string file = Path.Combine(output, "index.json");
        try { return File.Exists(file) ? JsonSerializer.Deserialize<Dictionary<string, T>>(File.ReadAllText(file), Json) ?? [] : []; }
        catch (JsonException) { return []; }
    }

    /// <summary>Last of all, because it says that the files are complete. Files that no recipe makes any more go.</summary>
    static void WriteIndex<T>(string output, KeyValuePair<string, T>[] index, string files)
    {
        Directory.CreateDirectory(output);
        var kept = index.Select(entry => Path.Combine(output, entry.Key.Replace('/', Path.DirectorySeparatorChar) + files[1..])).ToHashSet();
        foreach (string file in Directory.GetFiles(output, files, SearchOption.AllDirectories))
            if (!kept.Contains(file)) File.Delete(file);
        File.WriteAllText(Path.Combine(output, "index.json"), JsonSerializer.Serialize(index.ToDictionary(), Json));
    }

    static string Hash(params string[] texts) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(string.Join('\n', texts))))[..16];

    /// <summary>Whoever changes the synthesiser changes every sound.</summary>
    static string ProgramText(string root, SearchOption depth) =>
        string.Concat(Directory.GetFiles(Path.Combine(root, "tools", "Baker", "sounds"), "*.cs", depth).Order(StringComparer.Ordinal).Select(File.ReadAllText));

    static string Repository()
    {
        for (string? folder = Directory.GetCurrentDirectory(); folder is not null; folder = Path.GetDirectoryName(folder))
            if (Directory.Exists(Path.Combine(folder, "content", "sounds"))) return folder;
        throw new DirectoryNotFoundException("Call this from inside the repository: there is no content/sounds here.");
    }

    /// <summary>Two builds at the same time must not write the same files.</summary>
    static FileStream WaitForOthers(string file)
    {
        for (int tries = 0; ; tries++)
            try { return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
            catch (IOException) when (tries < 600) { Thread.Sleep(200); }
    }
}

/// <summary>What the game reads about an effect: its file has the same name, the rest is how to play it.</summary>
sealed class BakedSound
{
    public string Family { get; init; } = "";
    public double Seconds { get; init; }
    public string Channel { get; init; } = "";
    public float Volume { get; init; }
    public float PitchVariance { get; init; }
    public int MaxPolyphony { get; init; }
    public float MinRetriggerInterval { get; init; }
    public float SpatialBlend { get; init; }
    public string Hash { get; init; } = "";
}
