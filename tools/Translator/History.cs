using System.Diagnostics;
using System.Text.Json;
using System.Text.RegularExpressions;
using Engine;

/// <summary>Knows what Korean and English said when each text was translated: every line knows its commit.</summary>
sealed partial class History(string folder)
{
    [GeneratedRegex("""^\^?(?<commit>[0-9a-f]{39,40}) .*?\d+\) *"(?<key>[^"]+)": *"[^"]""")]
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
        foreach (IGrouping<string, TranslationCheck.Wanted> file in texts.GroupBy(static text => text.File))
        {
            if (
                !File.Exists(Path.Combine(folder, "texts", file.Key))
                || !File.Exists(Path.Combine(folder, "languages", language, file.Key))
            )
                continue;
            Dictionary<string, string> commits = [];
            foreach (string line in Git("blame", "-l", "-s", "--", $"languages/{language}/{file.Key}").Split('\n'))
                if (Line.Match(line) is { Success: true } found)
                    commits[found.Groups["key"].Value] = found.Groups["commit"].Value;
            foreach (TranslationCheck.Wanted text in file)
            {
                // A line that isn't committed yet has nothing but zeros. It was written just now.
                if (!commits.TryGetValue(text.Text.Name, out string? commit) || commit.Trim('0').Length == 0)
                    continue;
                if (!_then.TryGetValue((commit, file.Key), out var then))
                {
                    then = Read(Git("show", $"{commit}:./texts/{file.Key}"));
                    _then.Add((commit, file.Key), then);
                }
                if (
                    then.TryGetValue(text.Text.Name, out var old)
                    && (old["ko"] != text.Text.ko || old["en"] != text.Text.en)
                )
                    yield return (text, old["en"] != text.Text.en ? old["en"] : old["ko"]);
            }
        }
    }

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
