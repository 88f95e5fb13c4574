using System.Reflection;

namespace Server;

/// <summary>What differs from one server to the next.</summary>
public sealed class ServerSettings
{
    /// <summary>The accounts' database; null keeps them in memory.</summary>
    public string? File { get; init; }

    /// <summary>
    /// How to reach a PostgreSQL database that keeps the accounts in place of the file. Other hosts may use it too.
    /// </summary>
    public string? Database { get; init; }

    /// <summary>
    /// How long a request waits for another host that has locked the accounts. Its game is told in time to wait: games
    /// give up after 15 s.
    /// </summary>
    public TimeSpan LongestWait { get; init; } = TimeSpan.FromSeconds(5);

    /// <summary>0 for any free one.</summary>
    public int Port { get; init; }

    /// <summary>
    /// The names under which the server may be asked. Any other is refused: a web page could give its own name this
    /// machine's address, and then speak to the server as if it were the page's.
    /// </summary>
    public IReadOnlyList<string> Hosts { get; init; } = ["game.localhost", "localhost", "127.0.0.1", "[::1]"];

    /// <summary>
    /// Where browsers find the server. Left out, it is this machine's own address, which will do while no proxy stands
    /// before it.
    /// </summary>
    public Uri? Address { get; init; }

    /// <summary>Where players sign in. Left out, it is this server's own page.</summary>
    public LoginSettings Login { get; init; } = new();

    /// <summary>A second provider beside that one. While it has no issuer, nobody is offered it.</summary>
    public LoginSettings SecondLogin { get; init; } = new();

    /// <summary>
    /// Where whoever may not play can ask about it, as he reads it: an address for letters, or a page. Empty for
    /// nowhere.
    /// </summary>
    public string Contact { get; init; } = "";

    /// <summary>Whether every account may join the developers' channel.</summary>
    public bool IsForDevelopers { get; init; }

    public StoreMode Store { get; init; }

    /// <summary>Where functions are looked for.</summary>
    public IReadOnlyList<Assembly> Functions { get; init; } = [typeof(ServerSettings).Assembly];

    /// <summary>
    /// The content as <see cref="ServerContent"/> reads it, which is done when this is left out. Servers that begin
    /// together can share it.
    /// </summary>
    public Content? Content { get; init; }

    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>Is told what goes wrong.</summary>
    public Action<string, Exception?> Warn { get; init; } =
        static (text, problem) => Console.Error.WriteLine(problem is null ? text : $"{text}: {problem}");
}
