using Engine;
using OutGame.Backend;

/// <summary>Answers inside the call that asks, so no step is needed. For what a client makes of its answers.</summary>
sealed class InstantServer() : FirebaseHttpClient(new Anybody(), new Anybody(), 0)
{
    readonly Queue<string> _answers = new();

    /// <summary>What it says when nothing else was prepared.</summary>
    public string Usual { get; set; } = """{"ok":true,"data":{"ok":true}}""";

    /// <summary>The HTTP status of its answers.</summary>
    public long Status { get; set; } = 200;

    public List<(string Function, string Body)> Requests { get; } = [];
    public string Asked => string.Join(' ', Requests.Select(request => request.Function));

    /// <summary>Happens while a request is on its way.</summary>
    public Action? Meanwhile { get; set; }

    /// <summary>Requests that are sent from now on are answered after it.</summary>
    public Task Until { get; set; } = Task.CompletedTask;

    /// <param name="data">Of a granted request.</param>
    public void Answer(string data) => _answers.Enqueue($$"""{"ok":true,"data":{{data}}}""");

    public void AnswerRaw(string text) => _answers.Enqueue(text);

    protected override async Task<(long Status, string Text)> SendOnceAsync(
        string url,
        string httpMethod,
        string? jsonBody,
        string idToken,
        string? appCheckToken,
        CancellationToken ct
    )
    {
        Requests.Add(
            (
                url[(url.LastIndexOf('/') + 1)..],
                jsonBody is null or "{}" ? "" : jsonBody.Replace(Application.Version, "(version)")
            )
        );
        Meanwhile?.Invoke();
        await Until;
        return (Status, _answers.TryDequeue(out string? next) ? next : Usual);
    }

    sealed class Anybody : IIdTokenProvider, IAppCheckTokenProvider
    {
        public string? CurrentUid => "a";
        public string? SessionUid => null;

        public Task<string?> GetAsync(bool forceRefresh, CancellationToken ct) => Task.FromResult<string?>("a");

        public Task<string?> GetAsync(CancellationToken ct) => Task.FromResult<string?>("a");

        public Task<string?> RecoverAsync(string? rejectedToken, CancellationToken ct) =>
            Task.FromResult<string?>(null);
    }
}
