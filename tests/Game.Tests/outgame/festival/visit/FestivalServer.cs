/*
 * Plays the backend of the festival's events and keeps the requests to begin or settle a run in
 * the order they came. Both kinds go through Take, which records the request, calls Meanwhile and
 * then grants or throws. Answer queues the outcomes ahead, one for each request.
 */
using OutGame.Backend;

/// <summary>Writes down what the festival asks, and answers as it is told.</summary>
sealed class FestivalServer : IGenericEventBackendClient
{
    readonly Queue<Exception?> _refusals = new();

    public List<string> Asked { get; } = [];
    public List<GenericEventRequest> Requests { get; } = [];
    public GenericEventResponse Events { get; set; } = new() { ok = true };
    public int Paid { get; set; } = 400;

    /// <summary>Happens while a request is on its way.</summary>
    public Action? Meanwhile { get; set; }

    /// <summary>Null for a request that is granted.</summary>
    public void Answer(params Exception?[] refusals)
    {
        // Answer(null, Silence()) grants the next request and fails the one after. Once the queue
        // is empty, requests are granted.
        foreach (Exception? refusal in refusals)
            _refusals.Enqueue(refusal);
    }

    public static Exception Refusal(string code, long status = 400) =>
        new BackendApiException("", status, code, code, "", "");

    public static Exception Silence() => new BackendCallException("", 0, "no line");

    public Task<GenericEventResponse> GetActiveEventsAsync(CancellationToken ct, bool forceRefresh) =>
        Task.FromResult(Events);

    public void InvalidateActiveEventsCache() { }

    public Task<GenericEventResponse> ClaimRewardAsync(GenericEventRequest request, CancellationToken ct) =>
        throw new NotSupportedException();

    public Task<GenericEventResponse> BeginRunAsync(GenericEventRequest request, CancellationToken ct) =>
        Take("begin", request);

    /// <summary>
    /// The reason serves as the name, so Asked shows how a run ended.
    /// </summary>
    public Task<GenericEventResponse> SettleRunAsync(GenericEventRequest request, CancellationToken ct) =>
        Take(request.reason, request);

    async Task<GenericEventResponse> Take(string what, GenericEventRequest request)
    {
        // Written down before the outcome is known, so refused requests are listed too.
        Asked.Add(what);
        Requests.Add(request);
        Meanwhile?.Invoke();
        // The caller gets an unfinished task and has to wait for the outcome, as with a real line.
        await Task.Yield();
        if (_refusals.TryDequeue(out Exception? refusal) && refusal is not null)
            throw refusal;
        // Paid is confirmed for a completed run alone; a begun one, or one settled for another
        // reason, gets 0.
        return new() { ok = true, confirmedMinigameGrantedAmount = what == "completed" ? Paid : 0 };
    }
}
