using Dapper;
using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>Opens the database and keeps a copy of it as it was at the last start. A damaged one is set aside, and the copy takes its place.</summary>
static class DatabaseFile
{
    const int Corrupt = 11, NoDatabase = 26;

    public static SqliteConnection Open(string file, Action<string, Exception?> warn)
    {
        if (file == ":memory:") return Connect(file);
        string copy = file + ".last-start";
        for (string? source = file; ; source = source == file && File.Exists(copy) ? copy : null)
        {
            if (source == copy) File.Copy(copy, file);
            try
            {
                // Where there was one before, an empty file is damage too.
                bool isEmptied = source == file && File.Exists(copy) && !(File.Exists(file) && new FileInfo(file).Length > 0);
                SqliteConnection database = Connect(file);
                CloseToOthers(file);
                if (!isEmptied && IsSound(database))
                {
                    Keep(database, copy);
                    return database;
                }
                database.Dispose();
            }
            catch (SqliteException problem) when (problem.SqliteErrorCode is Corrupt or NoDatabase) { }
            string aside = SetAside(file);
            warn($"[server] {file} is damaged and was set aside as {aside}", null);
        }
    }

    static SqliteConnection Connect(string file)
    {
        // Not pooled, or the file would stay open after the server has ended.
        var database = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        try
        {
            database.Open();
            // The database's own waiting looks again within milliseconds; the package's does so after 150.
            database.Execute("pragma busy_timeout = 20000");
            return database;
        }
        catch
        {
            database.Dispose();
            throw;
        }
    }

    static bool IsSound(SqliteConnection database) => database.QueryFirst<string>("pragma quick_check(1)") == "ok";

    /// <summary>In place in one step, so there is always a whole one.</summary>
    static void Keep(SqliteConnection database, string copy)
    {
        // A new one has nothing to keep yet.
        if (database.QueryFirst<long>("pragma page_count") == 0) return;
        // Two hosts may start at the same time.
        string made = $"{copy}-{Guid.NewGuid():N}";
        database.Execute("vacuum into @made", new { made });
        using (FileStream written = File.Open(made, FileMode.Open)) written.Flush(flushToDisk: true);
        CloseToOthers(made);
        File.Move(made, copy, overwrite: true);
    }

    /// <summary>The key that signs all proofs lies in it: whoever could read that could play in anybody's name.</summary>
    static void CloseToOthers(string file)
    {
        if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
    }

    static string SetAside(string file)
    {
        string aside = $"{file}.broken-{DateTime.UtcNow:yyyyMMdd-HHmmss}-{Guid.NewGuid():N}";
        // What was written last stands in the files beside it. They belong together.
        foreach (string end in (string[])["", "-wal", "-shm"])
            if (File.Exists(file + end)) File.Move(file + end, aside + end);
        return aside;
    }
}
