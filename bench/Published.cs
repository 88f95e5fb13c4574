using System.Diagnostics;
using System.Text;

/// <summary>Publishes programs as players get them, compiled ahead, and runs them.</summary>
static class Published
{
    public static string Make(string folder, string name)
    {
        string checkout = Path.GetDirectoryName(ContentFolder.Find())!; // Content lies in the checkout.
        using Process publish = Process.Start(
            "dotnet",
            ["publish", Path.Combine(checkout, folder, name), "-c", "Release", "-v", "quiet", "--nologo"]
        );
        publish.WaitForExit();
        return publish.ExitCode == 0
            ? Path.Combine(checkout, "artifacts", "publish", name, "release", name)
            : throw new InvalidOperationException($"{name} could not be published.");
    }

    /// <summary>Runs a program to its end and returns its output. Its errors are shown only if it fails.</summary>
    /// <param name="folder">Where the program runs; the current folder if left out.</param>
    public static string Run(string program, IEnumerable<string> words, string folder = "")
    {
        using Process run = Process.Start(
            new ProcessStartInfo(program, words)
            {
                WorkingDirectory = folder,
                RedirectStandardOutput = true,
                RedirectStandardError = true,
            }
        )!; // A new process is never null.
        var complaints = new StringBuilder();
        run.ErrorDataReceived += (_, line) => complaints.AppendLine(line.Data);
        run.BeginErrorReadLine();
        string said = run.StandardOutput.ReadToEnd();
        run.WaitForExit();
        return run.ExitCode == 0
            ? said
            : throw new InvalidOperationException($"{program} ended with {run.ExitCode}:\n{complaints}");
    }
}
