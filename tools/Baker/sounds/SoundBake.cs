/*
 * Bakes the effects and then the music into artifacts/baked. Run loads both recipe folders first
 * and stops with all their mistakes in one FormatException before anything is made. Each bake also
 * gets the source text of this program, which EffectBake puts into its hashes, so that changed
 * code makes the sounds anew.
 */
using System.Diagnostics;

/// <summary>
/// Makes the sounds and the music of the game from their recipes. What did not change since the last time stays.
/// </summary>
static class SoundBake
{
    public static int Run()
    {
        var time = Stopwatch.StartNew();
        string root = Checkout.Find();
        // The folder must be there before the file that keeps other runs waiting is opened in it;
        // that file stays open until Run ends.
        string baked = Directory.CreateDirectory(Path.Combine(root, "artifacts", "baked")).FullName;
        using FileStream alone = SharedFiles.WaitForOthers(Path.Combine(baked, "baking-sounds"));
        var effects = new SoundFolder(Path.Combine(root, "content", "sounds"));
        var instruments = new SoundFolder(Path.Combine(root, "content", "music"));
        string[] mistakes =
        [
            .. effects.mistakes.Select(mistake => "content/sounds/" + mistake),
            .. instruments.mistakes.Select(mistake => "content/music/" + mistake),
        ];
        if (mistakes.Length > 0)
            throw new FormatException(string.Join('\n', mistakes));
        // Effects get only the sources directly in tools/Baker/sounds, music also those in folders
        // below, so a change down there leaves the effects as they are.
        try
        {
            (int sounds, int newSounds) = EffectBake.Run(
                effects,
                Path.Combine(baked, "sounds"),
                ProgramText(root, SearchOption.TopDirectoryOnly)
            );
            (int tracks, int newTracks) = MusicBake.Run(
                Path.Combine(root, "content", "music"),
                instruments.parts,
                Path.Combine(baked, "music"),
                ProgramText(root, SearchOption.AllDirectories)
            );
            Console.WriteLine(
                $"Sounds: {sounds}, {newSounds} of them made anew, and {tracks} tracks, {newTracks} of them anew, "
                    + $"in {time.ElapsedMilliseconds} ms"
            );
            return 0;
        }
        catch (AggregateException several)
            when (several.InnerExceptions.All(one => one is FormatException or IOException))
        {
            // EffectBake renders in parallel, so its failures arrive bundled. Equal messages are
            // told once; a bundle with any other kind of exception passes through whole.
            throw new FormatException(string.Join('\n', several.InnerExceptions.Select(one => one.Message).Distinct()));
        }
    }

    /// <summary>The text of this program, since a change of the synthesiser changes every sound.</summary>
    static string ProgramText(string root, SearchOption depth) =>
        string.Concat(
            Directory
                .GetFiles(Path.Combine(root, "tools", "Baker", "sounds"), "*.cs", depth)
                .Order(StringComparer.Ordinal)
                .Select(File.ReadAllText)
        );
}
