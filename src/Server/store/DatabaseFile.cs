using Dapper;
using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>
/// Opens the database and keeps a copy of it as it was at the last start. A damaged one is set aside, and the copy
/// takes its place.
/// </summary>
static class DatabaseFile
{
    const int Forbidden = 3,
        ReadOnly = 8,
        Corrupt = 11,
        Unopened = 14,
        NoDatabase = 26;

    /// <param name="longestWait">How long to wait for another host that has locked the file.</param>
    /// <exception cref="UnopenedFileException">The file is there, and belongs to somebody else.</exception>
    public static SqliteConnection Open(string file, TimeSpan longestWait, Action<string, Exception?> warn)
    {
        if (file == ":memory:")
            return Connect(file, longestWait);
        string copy = CopyOf(file);
        bool hasCopy = File.Exists(copy);
        // Where there was a database before, an empty file is damage too.
        bool isEmptied = hasCopy && !(File.Exists(file) && new FileInfo(file).Length > 0);
        SqliteConnection? database = OpenSound(file, longestWait, warn, isEmptied);
        if (database is null && hasCopy)
        {
            File.Copy(copy, file);
            database = OpenSound(file, longestWait, warn);
        }
        // Without a sound copy a new database is made, which has no accounts.
        return database
            ?? OpenSound(file, longestWait, warn)
            ?? throw new IOException($"{file} is damaged as soon as it is made.");
    }

    /// <summary>Opens a sound file. Null for one that was damaged, and is set aside now.</summary>
    static SqliteConnection? OpenSound(
        string file,
        TimeSpan longestWait,
        Action<string, Exception?> warn,
        bool isDamaged = false
    )
    {
        SqliteConnection? database = null;
        try
        {
            database = Connect(file, longestWait);
            CloseToOthers(file);
            if (!isDamaged && IsSound(database))
            {
                Keep(database, CopyOf(file), warn);
                return database;
            }
            database.Dispose();
        }
        catch (SqliteException problem) when (problem.SqliteErrorCode is Corrupt or NoDatabase)
        {
            // Windows moves no file that is open.
            database?.Dispose();
        }
        catch (Exception problem)
            when (problem
                    is UnauthorizedAccessException
                        or SqliteException { SqliteErrorCode: Forbidden or ReadOnly or Unopened }
            )
        {
            database?.Dispose();
            throw new UnopenedFileException(file, problem);
        }
        string aside = SetAside(file);
        warn($"[server] {file} is damaged and was set aside as {aside}", null);
        return null;
    }

    static string CopyOf(string file) => file + ".last-start";

    static SqliteConnection Connect(string file, TimeSpan longestWait)
    {
        // Connections aren't pooled, or the file would stay open after the server has ended. The package asks again for
        // so many seconds; 0 would be for ever.
        var database = new SqliteConnection(
            new SqliteConnectionStringBuilder
            {
                DataSource = file,
                Pooling = false,
                DefaultTimeout = Math.Max(1, (int)longestWait.TotalSeconds),
            }.ToString()
        );
        try
        {
            database.Open();
            // The database's own waiting looks again within milliseconds; the package's does so after 150.
            database.Execute($"pragma busy_timeout = {(int)longestWait.TotalMilliseconds}");
            return database;
        }
        catch
        {
            database.Dispose();
            throw;
        }
    }

    static bool IsSound(SqliteConnection database) => database.QueryFirst<string>("pragma quick_check(1)") == "ok";

    /// <summary>
    /// Makes the copy. It is put in place in one step, so there is always a whole one. When there is no room for it,
    /// the copy before stays, and the next start tries again.
    /// </summary>
    static void Keep(SqliteConnection database, string copy, Action<string, Exception?> warn)
    {
        // A new database has nothing to keep yet.
        if (database.QueryFirst<long>("pragma page_count") == 0)
            return;
        // The name is new, since two hosts may start at the same time.
        string made = $"{copy}-{Guid.NewGuid():N}";
        try
        {
            DeleteLeftPieces(copy);
            // The file is closed to others before anything is in it.
            File.Create(made).Dispose();
            CloseToOthers(made);
            database.Execute("vacuum into @made", new { made });
            using (FileStream written = File.Open(made, FileMode.Open))
                written.Flush(flushToDisk: true);
            File.Move(made, copy, overwrite: true);
        }
        catch (Exception problem)
            when (problem
                    is IOException
                        or UnauthorizedAccessException
                        or SqliteException { SqliteErrorCode: not (Corrupt or NoDatabase) }
            )
        {
            warn($"[server] no safety copy of {database.DataSource} could be made", problem);
            try
            {
                File.Delete(made);
            }
            catch (Exception left) when (left is IOException or UnauthorizedAccessException)
            {
                warn($"[server] {made} could not be deleted", left);
            }
        }
    }

    /// <summary>Deletes pieces that a host has left which was killed. A younger one may still be growing.</summary>
    static void DeleteLeftPieces(string copy)
    {
        // A file lies in a folder.
        foreach (
            string piece in Directory.GetFiles(
                Path.GetDirectoryName(Path.GetFullPath(copy))!,
                Path.GetFileName(copy) + "-*"
            )
        )
            if (File.GetLastWriteTimeUtc(piece) < DateTime.UtcNow - TimeSpan.FromHours(1))
                File.Delete(piece);
    }

    /// <summary>
    /// The key that signs all proofs lies in it: whoever could read that could play in anybody's name.
    /// </summary>
    static void CloseToOthers(string file)
    {
        if (!OperatingSystem.IsWindows())
            File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
    }

    static string SetAside(string file)
    {
        string aside = $"{file}.broken-{DateTime.UtcNow:yyyyMMdd-HHmmss}-{Guid.NewGuid():N}";
        // The files beside the database belong to it: what was written last stands there.
        foreach (string end in (string[])["", "-wal", "-shm"])
            if (File.Exists(file + end))
                File.Move(file + end, aside + end);
        return aside;
    }
}
