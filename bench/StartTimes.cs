using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using Engine;

/// <summary>What the first picture costs, as the game itself tells it.</summary>
static partial class StartTimes
{
    const int Starts = 20, Memory = 3;

    static readonly string[] _names =
        ["Start to first picture, s", "Draw calls of a picture", "Work until then, s", "Memory then, MB", "Allocated until then, MB", "Methods compiled until then"];
    static readonly string[] _windows = ["540x960", "1920x1080"];

    /// <summary>The median of each figure, by its name. Memory hardly differs from start to start, so one is enough for each window.</summary>
    public static IReadOnlyList<(string Name, double Median)> Measure()
    {
        string folder = Directory.CreateTempSubdirectory("bench-").FullName, demo = Path.Combine(folder, "start.demo"), program = Published.Make("src", "Desktop");
        File.WriteAllText(demo, "until warrior\nwait 0.1\nquit");
        try
        {
            // The first one reads everything from the disk.
            double[][] starts = [.. Enumerable.Range(0, Starts + 1).Select(_ => Start(program, demo, folder)).Skip(1)];
            return
            [
                .. _names.Select((name, i) => (name, starts.Select(start => start[i]).Order().ElementAt(Starts / 2))),
                .. _windows.Select(size => ($"Memory then in a window of {size}, MB", Start(program, demo, folder, "--size", size)[Memory])),
            ];
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    static double[] Start(string program, string demo, string folder, params string[] options)
    {
        using Process game = Process.Start(new ProcessStartInfo(program, ["--demo", demo, "--data", folder, .. options]) { RedirectStandardOutput = true, RedirectStandardError = true })
            ?? throw new InvalidOperationException("The game could not be started.");
        game.ErrorDataReceived += (_, _) => { };
        game.BeginErrorReadLine();
        Match told = FirstPicture().Match(game.StandardOutput.ReadToEnd());
        game.WaitForExit();
        return told.Success ? [.. told.Groups.Values.Skip(1).Select(figure => double.Parse(figure.Value, CultureInfo.InvariantCulture))] : throw new InvalidOperationException("The game showed no picture.");
    }

    [GeneratedRegex(@"first picture after ([\d.]+) s in (\d+) draw calls; ([\d.]+) s of work, (\d+) MB in memory, (\d+) MB allocated, (\d+) methods compiled")]
    private static partial Regex FirstPicture();
}
