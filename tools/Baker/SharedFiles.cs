/// <summary>Writes files that others use at the same time.</summary>
static class SharedFiles
{
    /// <summary>
    /// Writes a file in one step: a game that starts meanwhile reads the whole old one or the whole new one.
    /// </summary>
    public static void Put(string file, Action<FileStream> write)
    {
        string unfinished = $"{file}.new";
        using (FileStream stream = File.Create(unfinished))
            write(stream);
        try
        {
            File.Move(unfinished, file, overwrite: true);
        }
        catch (UnauthorizedAccessException) when (OperatingSystem.IsWindows())
        {
            // A game holds its pictures open, and only Windows minds.
            throw new FormatException($"{file} is in use. Close the game, then build again.");
        }
    }

    /// <summary>Two builds at the same time must not write the same files.</summary>
    public static FileStream WaitForOthers(string file)
    {
        // On a busy machine, making all sounds anew can take as long as this.
        const int MostSeconds = 300,
            TriesPerSecond = 10;
        for (int tries = 0; ; tries++)
            try
            {
                return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (tries < MostSeconds * TriesPerSecond)
            {
                Thread.Sleep(1000 / TriesPerSecond);
            }
    }
}
