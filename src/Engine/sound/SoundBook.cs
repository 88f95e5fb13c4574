using System.Text.Json;

namespace Engine;

/// <summary>
/// All baked sounds by their names: "UI_Click", "warrior/attack", "music/camp". Each file is read when it is first
/// wanted.
/// </summary>
public sealed class SoundBook
{
    const string Music = "music/";

    readonly Dictionary<string, (SoundClip Clip, JsonElement Entry)> _sounds = [];
    readonly Lazy<Task> _reading;

    SoundBook() => _reading = new(() => Task.Run(ReadEffects));

    public IReadOnlyCollection<string> Names => _sounds.Keys;

    /// <param name="baked">The folder with the baked files.</param>
    public static SoundBook Load(string baked)
    {
        var book = new SoundBook();
        book.Add(Path.Combine(baked, "sounds"), "", ".wav");
        book.Add(Path.Combine(baked, "music"), Music, ".ogg");
        return book;
    }

    public SoundClip? Find(string name) =>
        _sounds.TryGetValue(name, out (SoundClip Clip, JsonElement) sound) ? sound.Clip : null;

    /// <summary>What its recipe says beside the sound itself, such as the tempo of a track.</summary>
    public JsonElement EntryOf(string name) => _sounds[name].Entry;

    /// <summary>
    /// Reads all effects beside the game, so that no first blow waits for the disk. Tracks are read when they begin:
    /// they weigh as much as all the rest, and few are heard in one sitting.
    /// </summary>
    public Task ReadAll() => _reading.Value;

    void ReadEffects()
    {
        // Short sounds are heard most often, so they are read first.
        var effects = _sounds
            .Where(static sound => !sound.Key.StartsWith(Music, StringComparison.Ordinal))
            .Select(static sound => sound.Value)
            .OrderBy(static sound => sound.Entry.GetProperty("seconds").GetDouble());
        foreach ((SoundClip clip, _) in effects)
            clip.Read();
    }

    void Add(string folder, string prefix, string ending)
    {
        using JsonDocument index = JsonDocument.Parse(File.ReadAllBytes(Path.Combine(folder, "index.json")));
        // Of tracks it is exact, and charts are checked against it at the start. Effects have it rounded.
        bool isExact = ending == ".ogg";
        foreach (JsonProperty entry in index.RootElement.EnumerateObject())
            _sounds.Add(
                prefix + entry.Name,
                (
                    SoundClip.FromDisk(
                        prefix + entry.Name,
                        Path.Combine(folder, entry.Name + ending),
                        isExact ? entry.Value.GetProperty("seconds").GetDouble() : null
                    ),
                    entry.Value.Clone()
                )
            );
    }
}
