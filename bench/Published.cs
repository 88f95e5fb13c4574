using System.Diagnostics;

/// <summary>Programs as players get them: compiled ahead, and with content that was checked.</summary>
static class Published
{
    public static string Make(string folder, string name)
    {
        string checkout = Path.GetDirectoryName(ContentFolder.Find()) ?? "";
        using Process publish = Process.Start(
            "dotnet",
            ["publish", Path.Combine(checkout, folder, name), "-c", "Release", "-v", "quiet", "--nologo"]
        );
        publish.WaitForExit();
        return publish.ExitCode == 0
            ? Path.Combine(checkout, "artifacts", "publish", name, "release", name)
            : throw new InvalidOperationException($"{name} could not be published.");
    }
}
