using Dapper;
using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>
/// Opens the database file, and keeps a copy of it from the last start. A damaged file is renamed, and the copy takes
/// its place.
/// </summary>
static class DatabaseFile
{
    const int Forbidden = 3,
        ReadOnly = 8,
        Corrupt = 11,
        Unopened = 14,
        NoDatabase = 26;

    /// <param name="longestWait">How long to wait for another host that has locked the file.</param>
    /// <param name="isLost">Null for an intact file. Otherwise whether there was no intact copy either.</param>
    /// <exception cref="UnopenedFileException">The file exists, but this user isn't allowed to use it.</exception>
    public static SqliteConnection Open(
        string file,
        TimeSpan longestWait,
        Action<string, Exception?> warn,
        out bool? isLost
    )
    {
        isLost = null;
        if (file == ":memory:")
            return Connect(file, longestWait);
        string copy = CopyOf(file);
        bool hasCopy = File.Exists(copy);
        // If there is a copy, there was a database, so an empty or missing file means that it was damaged.
        bool isEmptied = hasCopy && !(File.Exists(file) && new FileInfo(file).Length > 0);
        SqliteConnection? database = OpenSound(file, longestWait, warn, isEmptied);
        if (database is not null)
            return database;
        if (hasCopy)
        {
            File.Copy(copy, file);
            database = OpenSound(file, longestWait, warn);
        }
        isLost = database is null;
        // If there is no intact copy either, a new database without accounts is created.
        return database
            ?? OpenSound(file, longestWait, warn)
            ?? throw new IOException($"{file} is damaged as soon as it is made.");
    }

    /// <summary>Opens the file if it is intact. Otherwise it is renamed, and the result is null.</summary>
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
            // Windows can't rename an open file.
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
        // Connections aren't pooled, or the file would stay open after the server has stopped. The timeout is in whole
        // seconds, and 0 would mean no limit.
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
            // SQLite itself tries again within milliseconds; the package would wait for 150.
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
    /// Makes the copy. It replaces the old one in a single step, so there is always a complete one. If the disk is full
    /// the old copy stays, and the next start tries again.
    /// </summary>
    static void Keep(SqliteConnection database, string copy, Action<string, Exception?> warn)
    {
        // A new database is empty.
        if (database.QueryFirst<long>("pragma page_count") == 0)
            return;
        // The temporary name is unique because two hosts may start at the same time.
        string made = $"{copy}-{Guid.NewGuid():N}";
        try
        {
            DeleteLeftPieces(copy);
            // Access is restricted before there is anything in the file.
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

    /// <summary>Deletes incomplete copies of hosts that were killed. A recent one may still be being written.</summary>
    static void DeleteLeftPieces(string copy)
    {
        // A file always has a folder.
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
    /// Allows only the current user to read the file. It contains the key that signs all tokens, so anybody who could
    /// read it could sign in as any player.
    /// </summary>
    static void CloseToOthers(string file)
    {
        if (!OperatingSystem.IsWindows())
            File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
    }

    static string SetAside(string file)
    {
        string aside = $"{file}.broken-{DateTime.UtcNow:yyyyMMdd-HHmmss}-{Guid.NewGuid():N}";
        // These files next to the database belong to it, and contain the latest changes.
        foreach (string end in (string[])["", "-wal", "-shm"])
            if (File.Exists(file + end))
                File.Move(file + end, aside + end);
        return aside;
    }
}
