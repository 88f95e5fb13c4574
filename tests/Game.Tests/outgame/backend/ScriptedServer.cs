/*
 * Takes the place of the network under an HttpClient and gives out prepared answers in the order
 * in which they were queued. A test calls Answer once for each request it expects, lets the code
 * send, and then reads from Requests and Bodies what was sent.
 */
using System.Net;
using System.Text;

/// <summary>A server that answers as the test tells it to: for what the real one never does.</summary>
sealed class ScriptedServer : HttpMessageHandler
{
    readonly Queue<(int Status, string Text, string? Days, string? Time)> _answers = new();

    /// <summary>Each as "POST http://…", with its headers and its body.</summary>
    public List<HttpRequestMessage> Requests { get; } = [];

    public List<string> Bodies { get; } = [];

    public ScriptedServer Answer(string text, int status = 200, string? days = null, string? time = null)
    {
        _answers.Enqueue((status, text, days, time));
        return this;
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
    {
        // The lock keeps the request, its body and its answer in step when several are sent at
        // once.
        lock (_answers)
        {
            // Noted before an answer is looked for, so a request that finds the queue empty still
            // counts.
            Requests.Add(request);
            // A request without content adds an empty string, so both lists stay equally long.
            Bodies.Add(request.Content is { } body ? new StreamReader(body.ReadAsStream(ct)).ReadToEnd() : "");
            (int status, string text, string? days, string? time) =
                _answers.Count > 0
                    ? _answers.Dequeue()
                    : throw new HttpRequestException("The test has no further answer.");
            var answer = new HttpResponseMessage((HttpStatusCode)status)
            {
                Content = new StringContent(text, Encoding.UTF8, "application/json"),
            };
            if (days is not null)
                answer.Headers.Add("X-Game-Daily-Reset", days);
            if (time is not null)
                answer.Headers.Add("X-Game-Time-Utc-Ms", time);
            return answer;
        }
    }
}
