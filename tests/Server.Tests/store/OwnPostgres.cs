using System.Diagnostics;
using System.Globalization;
using System.Net;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Cryptography;

/// <summary>
/// A PostgreSQL for tests alone: in a fresh folder, on a free port of this machine, with a password made for it.
/// </summary>
public sealed class OwnPostgres : IDisposable
{
    const int SigKill = 9;

    // The script goes on until its input ends, which happens also when the tests are killed.
    const string Script = """
        cd "$1" && PATH="$2:$PATH"
        [ -d data ] || initdb -D data -U game --pwfile=password --auth=scram-sha-256 -E UTF8 --locale=C --no-sync \
            >log 2>&1 || exit
        options="-c listen_addresses=127.0.0.1 -c port=$3 -c unix_socket_directories='' -c fsync=$4"
        pg_ctl -s -w -t 30 -D data -l log -o "$options" start 2>>log && echo ready && cat >/dev/null
        pg_ctl -s -m immediate -D data stop 2>>log
        """;

    readonly string _folder;
    readonly bool _waitsForDisk;
    readonly string _password = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));
    readonly int _port = FreePort();
    Process _keeper;

    /// <param name="folder">Left out, the database gets a folder of its own.</param>
    /// <param name="waitsForDisk">Whether a power cut loses nothing. Without that, everything is quicker.</param>
    public OwnPostgres(string? folder = null, bool waitsForDisk = true)
    {
        _waitsForDisk = waitsForDisk;
        _folder = folder is null
            ? Directory.CreateTempSubdirectory("postgres-").FullName
            : Directory.CreateDirectory(Path.Combine(folder, "postgres")).FullName;
        File.WriteAllText(Path.Combine(_folder, "password"), _password);
        if (Environment.IsPrivilegedProcess)
            Run("chown", "-R", "postgres", _folder);
        _keeper = Start();
    }

    /// <summary>
    /// Where its programs are; null where they aren't. Debian has one folder for each version, and none of them among
    /// those that are searched.
    /// </summary>
    public static string? Programs { get; } =
        (Directory.Exists("/usr/lib/postgresql") ? Directory.GetDirectories("/usr/lib/postgresql") : [])
            .OrderByDescending(static folder => int.TryParse(Path.GetFileName(folder), out int version) ? version : 0)
            .Select(static folder => Path.Combine(folder, "bin"))
            .Concat((Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator))
            .FirstOrDefault(static folder => File.Exists(Path.Combine(folder, "initdb")));

    public string Connection => $"Host=127.0.0.1;Port={_port};Username=game;Password={_password};Database=postgres";

    /// <summary>A port on which nobody listens.</summary>
    public static int FreePort()
    {
        using var free = new TcpListener(IPAddress.Loopback, 0);
        free.Start();
        return ((IPEndPoint)free.LocalEndpoint).Port;
    }

    /// <summary>As a power cut would, but the system still writes what it was given. Then it starts again.</summary>
    public void KillAndRestart()
    {
        int main = int.Parse(
            File.ReadLines(Path.Combine(_folder, "data", "postmaster.pid")).First(),
            CultureInfo.InvariantCulture
        );
        string[] others = File.ReadAllText($"/proc/{main}/task/{main}/children")
            .Split(' ', StringSplitOptions.RemoveEmptyEntries);
        foreach (int process in (int[])[main, .. others.Select(int.Parse)])
            _ = kill(process, SigKill);
        End();
        _keeper = Start();
    }

    public void Dispose()
    {
        End();
        Directory.Delete(_folder, recursive: true);
    }

    Process Start()
    {
        // In a session of its own: what ends the tests' whole group of processes would end it too, and the database
        // would stay.
        string[] command =
        [
            "setsid",
            "sh",
            "-c",
            Script,
            "postgres",
            _folder,
            Programs ?? throw new InvalidOperationException("PostgreSQL is not installed."),
            $"{_port}",
            _waitsForDisk ? "on" : "off",
        ];
        // PostgreSQL refuses to run as root.
        if (Environment.IsPrivilegedProcess)
            command = ["setpriv", "--reuid=postgres", "--regid=postgres", "--clear-groups", .. command];
        Process keeper = Process.Start(
            new ProcessStartInfo(command[0], command[1..])
            {
                RedirectStandardInput = true,
                RedirectStandardOutput = true,
            }
        ) ?? throw new InvalidOperationException("PostgreSQL could not be started.");
        return keeper.StandardOutput.ReadLine() == "ready"
            ? keeper
            : throw new InvalidOperationException(
                $"PostgreSQL did not start: {File.ReadAllText(Path.Combine(_folder, "log"))}"
            );
    }

    void End()
    {
        _keeper.StandardInput.Close();
        _keeper.WaitForExit();
        _keeper.Dispose();
    }

    static void Run(string program, params string[] arguments)
    {
        using Process process = Process.Start(program, arguments);
        process.WaitForExit();
    }

    [DllImport("libc")]
    static extern int kill(int process, int signal);
}
