using Microsoft.AspNetCore.TestHost;
using Microsoft.Extensions.Time.Testing;
using Server;

/// <summary>A server on which somebody lies, beside an honest player and one who only looks on.</summary>
sealed class Village : IAsyncDisposable
{
    readonly GameServer _server;

    Village(GameServer server, FakeTimeProvider clock, Content content, string[] about)
    {
        _server = server;
        Clock = clock;
        Content = content;
        Honest = new(server.Host.GetTestClient(), 1, content);
        Liar = new(server.Host.GetTestClient(), 2, content, new Random(1), about);
        Bystander = new(server.Host.GetTestClient(), 3, content);
    }

    public FakeTimeProvider Clock { get; }
    public Content Content { get; }
    public HonestBot Honest { get; }
    public Liar Liar { get; }
    public HonestBot Bystander { get; }

    /// <param name="about">The functions that he lies to.</param>
    public static async Task<Village> Start(Content content, params string[] about)
    {
        var clock = new FakeTimeProvider(OneAccount.Begin);
        GameServer server = await GameServer.Start(new() { Clock = clock, Content = content }, static host =>
            host.UseTestServer()
        );
        return new(server, clock, content, about);
    }

    public ValueTask DisposeAsync() => _server.DisposeAsync();
}
