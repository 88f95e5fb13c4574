using System.Diagnostics;
using System.Text.Json;
using System.Text.RegularExpressions;
using Engine;

/// <summary>Knows what Korean and English said when each text was translated.</summary>
sealed partial class History(string folder)
{
    [GeneratedRegex("""^"(?<key>[^"]+)": *"[^"]""")]
    private static partial Regex Line { get; }

    /// <summary>
    /// Each file as it was at some commit. They are kept, since languages were often written together.
    /// </summary>
    readonly Dictionary<(string Commit, string File), Dictionary<string, Dictionary<string, string>>> _then = [];

    /// <summary>
    /// Finds texts that have changed since their translation, with what English said then, or Korean, if only that has
    /// changed. Names of foes aren't followed: Korean and English stand with the foe itself.
    /// </summary>
    public IEnumerable<(TranslationCheck.Wanted Text, string Was)> FindChanged(
        string language,
        IEnumerable<TranslationCheck.Wanted> texts
    )
    {
        Dictionary<string, string> commits = CommitsOf($"languages/{language}");
        foreach (IGrouping<string, TranslationCheck.Wanted> file in texts.GroupBy(static text => text.File))
        {
            string translations = Path.Combine(folder, "languages", language, file.Key);
            if (!File.Exists(Path.Combine(folder, "texts", file.Key)) || !File.Exists(translations))
                continue;
            Dictionary<string, string> lines = LinesOf(translations);
            foreach (TranslationCheck.Wanted text in file)
                // A line without a commit was written just now.
                if (
                    lines.TryGetValue(text.Text.Name, out string? line)
                    && commits.TryGetValue(line, out string? commit)
                    && TextsAt(commit, file.Key).TryGetValue(text.Text.Name, out var then)
                    && ChangedSince(then, text.Text) is { } was
                )
                    yield return (text, was);
        }
    }

    /// <summary>The line of each text in a file of translations.</summary>
    static Dictionary<string, string> LinesOf(string file)
    {
        Dictionary<string, string> lines = [];
        foreach (string line in File.ReadLines(file).Select(Bare))
            if (Line.Match(line) is { Success: true } found)
                lines[found.Groups["key"].Value] = line;
        return lines;
    }

    /// <summary>What a file in content/texts said in that commit: each text in Korean and English.</summary>
    Dictionary<string, Dictionary<string, string>> TextsAt(string commit, string file)
    {
        if (!_then.TryGetValue((commit, file), out var then))
        {
            then = Read(Git("show", $"{commit}:./texts/{file}"));
            _then.Add((commit, file), then);
        }
        return then;
    }

    /// <summary>What English said then, or Korean, if only that has changed; null if neither has.</summary>
    static string? ChangedSince(Dictionary<string, string> then, TextRecord now)
    {
        if (then["en"] != now.en)
            return then["en"];
        return then["ko"] != now.ko ? then["ko"] : null;
    }

    /// <summary>The newest commit in which each line of a folder was written, or came into its file.</summary>
    Dictionary<string, string> CommitsOf(string place)
    {
        Dictionary<string, string> commits = [];
        string[] newestFirst = Git("log", "-p", "-U0", "--no-renames", "--format=%x00%H", "--", place).Split('\0');
        foreach (string commit in newestFirst)
        {
            string[] parts = commit.Split("\ndiff --git ");
            foreach (string[] file in parts.Skip(1).Select(static part => part.Split('\n')))
            // A line that only got its comma, because another one came behind it, was there before.
            foreach (string line in With('+', file).Except(With('-', file)))
                commits.TryAdd(line, parts[0].Trim());
        }
        return commits;

        static IEnumerable<string> With(char sign, string[] lines) =>
            lines.Where(line => line.StartsWith(sign)).Select(static line => Bare(line[1..]));
    }

    /// <summary>A line of a file without what only parts it from its neighbours.</summary>
    static string Bare(string line) => line.Trim(' ', ',');

    static Dictionary<string, Dictionary<string, string>> Read(string json) =>
        json.Length == 0 ? [] : JsonSerializer.Deserialize<Dictionary<string, Dictionary<string, string>>>(json) ?? [];

    /// <summary>What git answers; empty where there is no such file, or no history at all.</summary>
    string Git(params string[] what)
    {
        using Process git = Process.Start(
            new ProcessStartInfo("git", what)
            {
                WorkingDirectory = folder,
                RedirectStandardOutput = true,
                RedirectStandardError = true,
            }
        )!; // A new process is never null.
        // Its complaints are read and dropped, or it would wait for a reader.
        git.BeginErrorReadLine();
        string said = git.StandardOutput.ReadToEnd();
        git.WaitForExit();
        return git.ExitCode == 0 ? said : "";
    }
}
