using Engine;
using OutGame.Backend;
using Xunit;

public sealed class ServerConnectionTests
{
    [Fact]
    public void Nothing_is_sent_before_the_game_is_on_the_screen()
    {
        ScriptedServer server = new ScriptedServer().Answer("first").Answer("second");
        using GameDriver driver = GameDriver.Start("dim");
        var seen = new TaskCompletionSource();
        Task<ServerReply> early = Ask("early", seen.Task);
        // This one is asked later, by a game that is on the screen already.
        Assert.Equal("first", driver.Ask(_ => Ask("late", Task.CompletedTask)).Text);
        Assert.Equal("/late", Assert.Single(server.Requests).RequestUri?.AbsolutePath);
        seen.SetResult();
        Assert.Equal("second", driver.Ask(_ => early).Text);

        Task<ServerReply> Ask(string page, Task opens) =>
            new ServerConnection(new HttpClient(server), driver.Game.Clock) { Opens = opens }.Send(
                () => new(HttpMethod.Get, $"http://here/{page}"),
                TimeSpan.FromSeconds(1),
                TestContext.Current.CancellationToken
            );
    }
}
