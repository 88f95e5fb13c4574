/// <summary>The way to a server that goes on when the game that asks it has ended.</summary>
public sealed class LastingServer(HttpMessageHandler server) : HttpMessageHandler
{
    readonly HttpMessageInvoker _way = new(server, disposeHandler: false);

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct) =>
        _way.SendAsync(request, ct);
}
