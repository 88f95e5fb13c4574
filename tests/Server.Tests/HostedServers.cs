using System.Reflection;
using Microsoft.AspNetCore.TestHost;
using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

/// <summary>Servers on a database that outlives them, with one clock. What they warn of is kept.</summary>
public abstract class HostedServers(Databases databases) : IDisposable
{
    public static TheoryData<string> Kinds => Databases.Kinds;

    protected Databases Databases { get; } = databases;
    protected TestFolder Folder { get; } = new();
    protected List<string> Warnings { get; } = [];
    protected FakeTimeProvider Time { get; } = new(OneAccount.Begin);
    protected string DatabaseFile => Folder["accounts.db"];

    public void Dispose()
    {
        Folder.Dispose();
        GC.SuppressFinalize(this);
    }

    internal static Task<GameServer> InMemory(ServerSettings settings) =>
        GameServer.Start(settings, static host => host.UseTestServer());

    private protected Task<GameServer> Start(string? file = null) => InMemory(Settings(file ?? DatabaseFile));

    private protected Task<GameServer> StartOn(string kind, TimeSpan? longestWait = null)
    {
        (string? file, string? connection) = Databases.Find(kind);
        return InMemory(Settings(file, connection, longestWait));
    }

    private protected ServerSettings Settings(string? file, string? connection = null, TimeSpan? longestWait = null) =>
        new()
        {
            File = file,
            Database = connection,
            LongestWait = longestWait ?? TimeSpan.FromMinutes(1),
            Clock = Time,
            Content = OneAccount.Content,
            Functions = [typeof(GameServer).Assembly, Assembly.GetExecutingAssembly()],
            Warn = (text, problem) =>
            {
                lock (Warnings)
                    Warnings.Add($"{text} {problem?.Message}");
            },
        };
}
