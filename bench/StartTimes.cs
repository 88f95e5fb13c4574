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
        string folder = Directory.CreateTempSubdirectory("bench-").FullName, demo = Path.Combine(folder, "start.demo"), program = Publish();
        File.WriteAllText(demo, "until warrior\nwait 0.1\nquit");
        try
        {
            // The first one reads everything from the disk.
            (double, int)[] starts = [.. Enumerable.Range(0, Starts + 1).Select(_ => Start(program, demo, folder)).Skip(1).Order()];
            return starts[Starts / 2];
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    /// <summary>As players get it.</summary>
    static string Publish()
    {
        string checkout = Path.GetDirectoryName(ContentFolder.Find()) ?? "";
        using Process publish = Process.Start("dotnet", ["publish", Path.Combine(checkout, "src", "Desktop"), "-c", "Release", "-v", "quiet", "--nologo"]);
        publish.WaitForExit();
        return Path.Combine(checkout, "artifacts", "publish", "Desktop", "release", "Desktop");
    }

    static (double, int) Start(string program, string demo, string folder)
    {
        using Process game = Process.Start(new ProcessStartInfo(program, ["--demo", demo, "--data", folder]) { RedirectStandardOutput = true, RedirectStandardError = true })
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
