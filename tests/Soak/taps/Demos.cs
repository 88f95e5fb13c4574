/*
 * Runs the desktop program once for each wanted demo and reports those that stopped early. Play
 * reads which demo each one continues and so gets chains; every chain has a folder and a server of
 * its own, and chains run side by side. Within a chain PlayOn goes from a demo to those that
 * follow it, one at a time, because they build on the saves in the same folder. WhyStopped starts
 * the program and turns its end into a reason or null.
 */
using System.Diagnostics;
using System.Text.RegularExpressions;
using Server;

/// <summary>
/// Plays each demo with the real program, by the command in its own first lines. No display is needed.
/// </summary>
static partial class Demos
{
    /// <summary>
    /// Holds for each demo by itself, not for a chain or the whole run.
    /// </summary>
    static readonly TimeSpan _longest = TimeSpan.FromMinutes(10);

    [Trial(
        "--demos",
        "plays every demo once to its end, or only a few (--only fight,camp), in a window of a --size; pictures "
            + "stay with --into FOLDER"
    )]
    public static async Task<int> Play(string[]? only = null, string? size = null, string? into = null, int beside = 2)
    {
        string home = Path.GetFullPath(Path.Combine(ContentFolder.Find(), "..", "demos"));
        Dictionary<string, string> texts = Directory
            .GetFiles(home, "*.demo")
            .Order(StringComparer.Ordinal)
            .ToDictionary(file => Path.GetFileNameWithoutExtension(file), File.ReadAllText);
        // Maps each demo to the one it continues, or to null when it begins with nothing.
        Dictionary<string, string?> before = texts.ToDictionary(
            demo => demo.Key,
            demo => Follows().Match(demo.Value) is { Success: true } after ? after.Groups["name"].Value : null
        );
        // Adds the demos that a wanted one builds on: if camp continues fight, asking only for
        // camp plays both. The set keeps a shared forerunner from being played twice.
        var wanted = new HashSet<string>();
        foreach (string name in only ?? [.. texts.Keys])
            for (string? demo = name; demo is not null; demo = before[demo])
                wanted.Add(demo);

        string folder = Path.GetFullPath(into ?? Directory.CreateTempSubdirectory("soak-demos-").FullName);
        int stopped = 0;
        // Only the first demos of chains start here; PlayOn reaches the rest.
        await Parallel.ForEachAsync(
            wanted.Where(demo => before[demo] is null),
            new ParallelOptions { MaxDegreeOfParallelism = beside },
            async (first, _) =>
            {
                string place = Directory.CreateDirectory(Path.Combine(folder, first)).FullName;
                // The command names its demo as demos/NAME.demo, relative to the folder it runs
                // in, so that folder needs this link.
                Directory.CreateSymbolicLink(Path.Combine(place, "demos"), home);
                await using GameServer server = await GameServer.Start(
                    new() { File = Path.Combine(place, "accounts.db") }
                );
                await PlayOn(first, place, server.Address);
            }
        );
        // Only the temporary folder is removed; one given with --into stays with its pictures.
        if (into is null)
            Directory.Delete(folder, recursive: true);
        Trials.Tell(new { demos = wanted.Count, stopped });
        return stopped == 0 ? 0 : 1;

        // Demos that continue this one use the same folder, and find its saves there.
        async Task PlayOn(string demo, string place, Uri server)
        {
            if (await WhyStopped(demo, texts[demo], place, size, server) is { } why)
            {
                // Chains run at the same time, so a plain increment could lose a count.
                Interlocked.Increment(ref stopped);
                Console.Error.WriteLine($"{demo}: {why}");
            }
            // Followers are played even when this demo stopped early. Two followers of the same
            // demo run in turn, and the second also finds what the first has saved.
            foreach (string next in wanted.Where(next => before[next] == demo).Order(StringComparer.Ordinal))
                await PlayOn(next, place, server);
        }
    }

    /// <summary>Why the demo stopped early; null when it was played to its end.</summary>
    static async Task<string?> WhyStopped(string demo, string text, string place, string? size, Uri server)
    {
        // Takes the command from one line, with a PATH setting before it if there is one, up to
        // the name of this very demo.
        Match command = Regex.Match(text, @$"(PATH=.*)?\./play .*--demo demos/{demo}\.demo");
        if (!command.Success)
            return "its first lines don't say how it is played";
        // The last folder of this program's own path is used again for the game: from
        // out/Soak/debug it leads to out/Desktop/debug/Desktop. The separator at the end must go
        // first, or the file name would be empty.
        string game = Path.Combine(
            AppContext.BaseDirectory,
            "..",
            "..",
            "Desktop",
            Path.GetFileName(Path.TrimEndingDirectorySeparator(AppContext.BaseDirectory)),
            "Desktop"
        );
        string options = " --quick" + (size is null ? "" : $" --size {size}");
        // With exec the game takes the place of the shell, so the process waited for below is the
        // game itself.
        string asked =
            command
                .Value.Replace("./play", $"exec \"{game}\"", StringComparison.Ordinal)
                .Replace("URL", server.ToString(), StringComparison.Ordinal) + options;
        var start = new ProcessStartInfo("bash", ["-c", asked])
        {
            WorkingDirectory = place,
            RedirectStandardError = true,
            RedirectStandardOutput = true,
        };
        foreach (string display in new[] { "DISPLAY", "WAYLAND_DISPLAY" })
            start.Environment.Remove(display);
        // The browser that some demos open then doesn't wait as if somebody read its pages.
        start.Environment["READS"] = "0";
        using Process played = Process.Start(start)
            ?? throw new InvalidOperationException("The game could not be started.");
        // Both outputs are read while the game runs; a full pipe would otherwise block it until
        // the time limit.
        Task<string> said = played.StandardError.ReadToEndAsync();
        _ = played.StandardOutput.ReadToEndAsync();
        using var limit = new CancellationTokenSource(_longest);
        try
        {
            await played.WaitForExitAsync(limit.Token);
        }
        catch (OperationCanceledException)
        {
            // Takes along whatever the game has started, such as a browser.
            played.Kill(entireProcessTree: true);
            return "it came to no end";
        }
        // The last line of the error output serves as the reason. If the game said nothing this is
        // an empty text, which is not null and still counts as stopped.
        return played.ExitCode == 0 ? null : (await said).TrimEnd().Split('\n')[^1];
    }

    /// <summary>
    /// Multiline lets the line stand anywhere in the text; only the first match is used.
    /// </summary>
    [GeneratedRegex(@"^# After (?<name>[a-z0-9-]+)\.demo", RegexOptions.Multiline)]
    private static partial Regex Follows();
}
