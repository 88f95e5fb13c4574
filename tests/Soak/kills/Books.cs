/// <summary>
/// Stands between games and their server, and tells the trial of each request and its answer, even if that is lost on
/// its way to the player.
/// </summary>
sealed class Books(HttpMessageHandler server, Action<Books.Entry> note) : DelegatingHandler(server)
{
    static readonly WireJson _json = new();

    readonly Lock _lock = new();

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
    {
        string asked = request.Content is null ? "" : await request.Content.ReadAsStringAsync(ct);
        HttpResponseMessage answer = await base.SendAsync(request, ct);
        await answer.Content.LoadIntoBufferAsync(ct);
        var entry = new Entry(request.RequestUri.Segments[^1], asked, await answer.Content.ReadAsStringAsync(ct));
        lock (_lock)
            note(entry);
        return answer;
    }

    /// <summary>One request, and what the server has answered.</summary>
    public sealed record Entry(string Function, string Request, string Answer)
    {
        public T Asked<T>()
            where T : class => _json.Read<T>(Request);

        public T? Told<T>()
            where T : class => _json.Read<BackendEnvelope<T>>(Answer)?.data;
    }
}
