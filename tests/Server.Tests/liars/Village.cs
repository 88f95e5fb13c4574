using Microsoft.AspNetCore.TestHost;
using Microsoft.Extensions.Time.Testing;
using Server;

/// <summary>A server on which somebody lies, beside an honest player and one who only looks on.</summary>
sealed class Village : IAsyncDisposable
{
    readonly GameServer _server;

    Village(GameServer server, FakeTimeProvider clock, Content content, List<string> warnings, string[] about)
    {
        _server = server;
        Clock = clock;
        Content = content;
        Warnings = warnings;
        Honest = new(server.Host.GetTestClient(), 1, content);
        Liar = new(server.Host.GetTestClient(), 2, content, new Random(1), about);
        Bystander = new(server.Host.GetTestClient(), 3, content);
    }

    public FakeTimeProvider Clock { get; }
    public Content Content { get; }
    public IReadOnlyList<string> Warnings { get; }
    public HonestBot Honest { get; }
    public Liar Liar { get; }
    public HonestBot Bystander { get; }

    /// <param name="about">The functions that he lies to; left out, all that there are.</param>
    public static async Task<Village> Start(Content content, params string[] about)
    {
        var clock = new FakeTimeProvider(OneAccount.Begin);
        List<string> warnings = [];
        GameServer server = await HostedServers.InMemory(
            new()
            {
                Clock = clock,
                Content = content,
                Warn = (text, problem) => warnings.Add($"{text} {problem?.Message}"),
            }
        );
        return new(server, clock, content, warnings, about);
    }

    /// <summary>All sign in anew, since a proof lasts an hour.</summary>
    public async Task SignIn()
    {
        foreach (HonestBot bot in (HonestBot[])[Honest, Liar, Bystander])
            await bot.SignIn();
    }

    public ValueTask DisposeAsync() => _server.DisposeAsync();
}
