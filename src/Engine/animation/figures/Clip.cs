/*
 * Reads a clip from JSON into curves for each part, faces and events, and then tells the pose or
 * face at a given time. Mistakes in the data are thrown while loading, before any figure can play
 * it. Nothing changes after the constructor, so figures can share one clip and keep their own
 * time. PoseOf and FaceAt take the time as it is; only Inside wraps or clamps it.
 */
using System.Text.Json;

namespace Engine;

/// <summary>One movement, shared by all figures of a build.</summary>
public sealed class Clip
{
    // By the number that the build gives each part; null where this clip doesn't move it.
    readonly PartCurves?[] _parts;
    /// <summary>
    /// Kept in the order of the data, without sorting. FaceAt relies on ascending times.
    /// </summary>
    readonly (float At, Face Face)[] _faces = [];
    readonly ClipEvent[] _events = [];

    internal Clip(string name, JsonElement clip, Func<string, int> numberOfPart)
    {
        Name = name;
        Length = clip.GetProperty("length").GetSingle();
        // Inside divides by the length, so zero can't be let through.
        if (Length <= 0)
            throw new FormatException("A clip must be longer than nothing.");
        Loops = clip.TryGetProperty("loop", out JsonElement loop) && loop.GetBoolean();
        // Sorting puts the latest event last, where the check below looks for it. Events at the
        // same time keep their order in the data.
        if (clip.TryGetProperty("events", out JsonElement events))
            _events = [.. events.EnumerateArray().Select(ReadEvent).OrderBy(static e => e.At)];
        if (_events is [.., var last] && last.At > Length)
            throw new FormatException($"\"{last.Raise}\" at {last.At} s comes after its end, so nobody would hear it.");

        var parts = new List<PartCurves?>();
        foreach (JsonProperty part in clip.GetProperty("parts").EnumerateObject())
        {
            int number = numberOfPart(part.Name);
            // Parts may come in any order of numbers, so gaps are filled with null. Numbers 0 and
            // 3 alone give a list of four. PoseOf answers Rest for the gaps and for numbers past
            // the end.
            while (parts.Count <= number)
                parts.Add(null);
            parts[number] = new PartCurves(part.Value);
            if (number != FigureBuild.Root && part.Value.TryGetProperty("flash", out _))
                throw new FormatException(
                    $"Only the root can flash, and the whole figure with it; not \"{part.Name}\"."
                );
            if (!part.Value.TryGetProperty("show", out JsonElement show))
                continue;
            if (_faces.Length > 0)
                throw new FormatException("Only one part of a clip can show faces.");
            _faces = [.. show.EnumerateArray().Select(ReadFace)];
        }
        _parts = [.. parts];
    }

    public string Name { get; }
    public float Length { get; }
    public bool Loops { get; }

    /// <summary>In the order of time.</summary>
    public ReadOnlySpan<ClipEvent> Events => _events;

    /// <summary>A moment inside the clip: a loop starts again, others stay at their end.</summary>
    public float Inside(float time) => Loops ? time - MathF.Floor(time / Length) * Length : Math.Clamp(time, 0, Length);

    /// <param name="part">The number that the build gives to the part.</param>
    public PartPose PoseOf(int part, float time) =>
        part < _parts.Length && _parts[part] is { } curves ? curves.At(time) : PartPose.Rest;

    /// <summary>
    /// The last key that has been reached wins. With keys at 0.2 and 0.5, a time of 0.3 shows the
    /// first, and 0.1 still shows Calm.
    /// </summary>
    public Face FaceAt(float time)
    {
        Face shown = Face.Calm;
        foreach ((float at, Face face) in _faces)
            if (at <= time)
                shown = face;
        return shown;
    }

    static ClipEvent ReadEvent(JsonElement e) =>
        new(
            e.GetProperty("at").GetSingle(),
            e.GetProperty("raise").GetString() ?? throw new FormatException("An event needs a word."),
            e.TryGetProperty("value", out JsonElement value) ? value.GetSingle() : 0,
            e.TryGetProperty("seconds", out JsonElement seconds) ? seconds.GetSingle() : 0,
            e.TryGetProperty("name", out JsonElement named) ? named.GetString() : null
        );

    /// <summary>
    /// A key is a pair of time and face name, in upper or lower case. An unknown name throws and
    /// stops the loading.
    /// </summary>
    static (float At, Face Face) ReadFace(JsonElement key) =>
        (key[0].GetSingle(), Enum.Parse<Face>(key[1].ToString(), ignoreCase: true));
}
