using System.Text.Json;
using Engine;

namespace Audio.SFX;

/// <summary>What each sound effect is and how it may be played, as its recipe says.</summary>
public sealed class SoundDatabase(params IReadOnlyList<SoundDatabase.Entry> entries)
{
    readonly Dictionary<SfxId, Entry> _lookup = ById(entries);

    /// <summary>The volume of entries that have none of their own.</summary>
    public float DefaultVolume { get; init; } = 1;
    public IReadOnlyList<Entry> Entries => entries;

    public static SoundDatabase Read(SoundBook sounds)
    {
        var entries = new List<Entry>();
        foreach (string name in sounds.Names)
            if (Enum.TryParse(name, out SfxId id))
                entries.Add(Read(id, sounds.Find(name), sounds.EntryOf(name)));
        return new SoundDatabase([.. entries]);
    }

    public bool TryGet(SfxId id, out Entry entry) => _lookup.TryGetValue(id, out entry);

    public SoundClip? GetClip(SfxId id) => _lookup.GetValueOrDefault(id).clip;

    static Entry Read(SfxId id, SoundClip? clip, JsonElement recipe) =>
        new()
        {
            id = id,
            clip = clip,
            channel = Enum.Parse<SfxChannel>(recipe.GetProperty("channel").ToString()),
            volume = recipe.GetProperty("volume").GetSingle(),
            pitchVariance = recipe.GetProperty("pitchVariance").GetSingle(),
            maxPolyphony = recipe.GetProperty("maxPolyphony").GetInt32(),
            minRetriggerInterval = recipe.GetProperty("minRetriggerInterval").GetSingle(),
            spatialBlend = recipe.GetProperty("spatialBlend").GetSingle(),
            risesInRow = recipe.GetProperty("risesInRow").GetBoolean(),
        };

    static Dictionary<SfxId, Entry> ById(IReadOnlyList<Entry> entries)
    {
        var lookup = new Dictionary<SfxId, Entry>(entries.Count);
        foreach (Entry entry in entries)
            if (entry.id != SfxId.None && entry.IsValid && !lookup.TryAdd(entry.id, entry))
                Log.Warning($"[sound] {entry.id} stands twice in the database; the first one counts");
        return lookup;
    }

    public record struct Entry
    {
        public SfxId id;
        public SoundClip? clip;
        public SfxChannel channel;

        /// <summary>0 for the <see cref="DefaultVolume"/>.</summary>
        public float volume;

        /// <summary>By how much the pitch may differ by chance, up to 0.3.</summary>
        public float pitchVariance;

        /// <summary>How many of this effect may play at once; 0 for any number.</summary>
        public int maxPolyphony;

        /// <summary>Seconds of real time between two starts.</summary>
        public float minRetriggerInterval;
        public float spatialBlend;

        /// <summary>Whether the effect sounds higher each time it follows soon after the last one.</summary>
        public bool risesInRow;

        public readonly bool IsValid => clip is not null;
    }
}
