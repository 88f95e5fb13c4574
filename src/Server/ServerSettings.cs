using System.Reflection;

namespace Server;

/// <summary>The settings of one server.</summary>
public sealed class ServerSettings
{
    /// <summary>The database file with the accounts; null keeps them in memory.</summary>
    public string? File { get; init; }

    /// <summary>
    /// The connection string of a PostgreSQL database that is used instead of the file. Several hosts may share it.
    /// </summary>
    public string? Database { get; init; }

    /// <summary>
    /// How long a request waits while another host has locked the accounts. It has to be well below the 15 s after
    /// which games give up, so that they are told to try again.
    /// </summary>
    public TimeSpan LongestWait { get; init; } = TimeSpan.FromSeconds(5);

    /// <summary>The port to listen on; 0 for any free one.</summary>
    public int Port { get; init; }

    /// <summary>
    /// The host names under which the server answers. Requests for any other name are refused: otherwise a web page
    /// could point its own host name at this machine and talk to the server as if it were part of the page.
    /// </summary>
    public IReadOnlyList<string> Hosts { get; init; } = ["game.localhost", "localhost", "127.0.0.1", "[::1]"];

    /// <summary>
    /// The address at which browsers reach the server. Needed only behind a proxy; left out, it is the address that the
    /// server listens on.
    /// </summary>
    public Uri? Address { get; init; }

    /// <summary>Where players sign in. Left out, it is this server's own page.</summary>
    public LoginSettings Login { get; init; } = new();

    /// <summary>A second login provider. It is offered only if it has an issuer.</summary>
    public LoginSettings SecondLogin { get; init; } = new();

    /// <summary>
    /// Where banned players can ask about their ban, as they read it: an e-mail address or a web page. Empty for
    /// nowhere.
    /// </summary>
    public string Contact { get; init; } = "";

    /// <summary>Whether every account may join the developers' channel.</summary>
    public bool IsForDevelopers { get; init; }

    public StoreMode Store { get; init; }

    /// <summary>The assemblies that are searched for methods with a <see cref="FunctionAttribute"/>.</summary>
    public IReadOnlyList<Assembly> Functions { get; init; } = [typeof(ServerSettings).Assembly];

    /// <summary>
    /// The content as <see cref="ServerContent"/> reads it. Left out, the server reads it itself. Several servers can
    /// share it.
    /// </summary>
    public Content? Content { get; init; }

    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>Receives warnings and errors for the log.</summary>
    public Action<string, Exception?> Warn { get; init; } =
        static (text, problem) => Console.Error.WriteLine(problem is null ? text : $"{text}: {problem}");
}
