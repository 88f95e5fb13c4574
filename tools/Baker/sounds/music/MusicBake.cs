/*
 * Bakes each .track file of a folder into an Ogg Vorbis loop and writes an index of them. Run
 * hashes the program, the track's text and the instruments it may use, and asks BakedFiles for an
 * unchanged entry by that hash. Where there is none, Make lets Score parse the text, Sequencer
 * play it and PackedLoop write it. Tracks are baked in parallel, and the index is written when all
 * are done.
 */
using System.Collections.Concurrent;

/// <summary>Makes the files of all tracks, and the index that the game reads.</summary>
static class MusicBake
{
    public static (int All, int Made) Run(
        string folder,
        IReadOnlyDictionary<string, SoundRecipe> instruments,
        string output,
        string program
    )
    {
        var files = new BakedFiles<BakedTrack>(output, ".ogg");
        files.Read();
        // No track names the parts that instruments are made of, so those count for all.
        HashSet<string?> parts = [.. instruments.Values.SelectMany(recipe => recipe.layers).Select(layer => layer.use)];
        int made = 0;
        // The longest first, one by one: the default would give all long ones to the same core.
        string[] tracks =
        [
            .. Directory.GetFiles(folder, "*.track").OrderByDescending(file => new FileInfo(file).Length),
        ];
        // Each track has its own slot, so the threads need no lock, whatever order they finish in.
        var index = new KeyValuePair<string, BakedTrack>[tracks.Length];
        Parallel.ForEach(
            Partitioner.Create(Enumerable.Range(0, tracks.Length), EnumerablePartitionerOptions.NoBuffering),
            i =>
            {
                // An instrument counts if its name stands anywhere in the text, so "bassoon" also
                // takes in "bass". That can only bake a track more often than needed.
                string name = Path.GetFileNameWithoutExtension(tracks[i]),
                    text = File.ReadAllText(tracks[i]),
                    players = SoundFolder.TextOf(
                        instruments.Where(one => text.Contains(one.Key) || parts.Contains(one.Key)).ToArray()
                    ),
                    hash = SoundFolder.Hash(program, players, text);
                BakedTrack? track = files.Unchanged(name, hash);
                if (track is null)
                {
                    track = Make(instruments, text, hash, files.MakePlace(name));
                    Interlocked.Increment(ref made);
                }
                index[i] = KeyValuePair.Create(name, track);
            }
        );
        // Sorted by name, or the index would follow the sizes of the files.
        files.Write(index.OrderBy(entry => entry.Key, StringComparer.Ordinal));
        return (index.Length, made);
    }

    /// <summary>
    /// Run calls this inside Parallel.ForEach, so a FormatException reaches Run's caller within an
    /// AggregateException.
    /// </summary>
    static BakedTrack Make(IReadOnlyDictionary<string, SoundRecipe> instruments, string text, string hash, string file)
    {
        try
        {
            // Parsing and playing come before File.Create, so a mistake in the score leaves no
            // half-written loop.
            var score = new Score(text.Split('\n'));
            float[][] sound = new Sequencer(instruments).Play(score);
            using (FileStream packed = File.Create(file))
                PackedLoop.Write(packed, sound);
            return new()
            {
                Tempo = score.tempo,
                BeatsPerBar = score.beatsPerBar,
                Seconds = (double)sound[0].Length / Synthesiser.Rate,
                Hash = hash,
            };
        }
        catch (FormatException wrong)
        {
            string name = Path.GetFileNameWithoutExtension(file);
            throw new FormatException($"content/music/{name}.track, {wrong.Message}");
        }
    }
}
