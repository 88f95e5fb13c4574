using System.Runtime.CompilerServices;

/// <summary>
/// Makes this method a trial that the command line can start. With `[Trial("--runs", "plays them")] static int Play(int
/// runs = 2, int seed = 1)`, `Soak --runs 10` plays ten runs, and `--seed 3` sets the second parameter. The method
/// returns 0, 1 when something was wrong, or <see cref="Trials.Untried"/>. `./test --long` starts each trial with its
/// default numbers, which should take a minute or two at most.
/// </summary>
/// <param name="file">Left out, the file in which the trial stands.</param>
[AttributeUsage(AttributeTargets.Method)]
sealed class TrialAttribute(string name, string about, [CallerFilePath] string file = "") : Attribute
{
    public string Name => name;
    public string About => about;

    /// <summary>The folder of the trial, which says what is tried there.</summary>
    public string Folder => Path.GetRelativePath(Path.GetDirectoryName(Here()), Path.GetDirectoryName(file));

    static string Here([CallerFilePath] string file = "") => file;
}
