using System.Runtime.CompilerServices;
using Engine;

/// <summary>
/// What the player is told when an error of ours has ended the game. The save needs no help: its file is whole at every
/// moment.
/// </summary>
static class Mishap
{
    const string FileName = "last-error.txt";

    /// <summary>Writes the error into a file for the developers, and returns what to tell the player.</summary>
    public static FormattableString Report(Exception problem, IFiles files, string folder)
    {
        Log.Error("[game] ended by a mistake", problem);
        try
        {
            new SafeFile(files, FileName).Write($"{DateTimeOffset.UtcNow:u}\n{problem}\n");
            return FormattableStringFactory.Create(
                "Something went wrong, and the game had to close. Your save is safe. What happened is written in {0}.",
                Path.Combine(folder, FileName)
            );
        }
        catch (Exception full) when (full is IOException or UnauthorizedAccessException)
        {
            return $"Something went wrong, and the game had to close. Your save is safe.";
        }
    }
}
