using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using Engine;

/// <summary>How long a player waits for the first picture, and in how many calls it is drawn. The game itself tells both.</summary>
static partial class StartTimes
{
    const int Starts = 5;

    public static (double Seconds, int DrawCalls) Measure()
    {
        string folder = Directory.CreateTempSubdirectory("bench-").FullName, demo = Path.Combine(folder, "start.demo");
        File.WriteAllText(demo, "until Hero\nwait 0.1\nquit");
        try
        {
            // The first one reads everything from the disk.
            (double, int)[] starts = [.. Enumerable.Range(0, Starts + 1).Select(_ => Start(demo, folder)).Skip(1).Order()];
            return starts[Starts / 2];
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    static (double, int) Start(string demo, string folder)
    {
        // Next to this program's folder, which is named after its configuration too.
        var here = new DirectoryInfo(AppContext.BaseDirectory.TrimEnd(Path.DirectorySeparatorChar));
        string program = Path.Combine(Path.GetDirectoryName(ContentFolder.Find()) ?? "", "artifacts", "bin", "Desktop", here.Name, "Desktop");
        using Process game = Process.Start(new ProcessStartInfo(program, ["--developer", "--demo", demo, "--data", folder]) { RedirectStandardOutput = true, RedirectStandardError = true })
            ?? throw new InvalidOperationException("The game could not be started.");
        game.ErrorDataReceived += (_, _) => { };
        game.BeginErrorReadLine();
        Match told = FirstPicture().Match(game.StandardOutput.ReadToEnd());
        game.WaitForExit();
        return told.Success ? (double.Parse(told.Groups[1].Value, CultureInfo.InvariantCulture), int.Parse(told.Groups[2].Value, CultureInfo.InvariantCulture))
            : throw new InvalidOperationException("The game showed no picture.");
    }

    [GeneratedRegex(@"first picture after ([\d.]+) s, in (\d+) draw calls")]
    private static partial Regex FirstPicture();
}
