namespace OutGame.Backend;

/// <summary>
/// Rewards of events that the player has claimed and the server hasn't confirmed yet. Screens already count them. All
/// tries for the same reward use the same idempotency key, and each event has only one claim under way at a time.
/// </summary>
public sealed partial class GenericEventClaimFeedback
{
    /// <summary>The idempotency key of each reward.</summary>
    readonly Dictionary<(string Event, string Kind, string Day), string> _keys = [];

    /// <summary>The claim under way for each event.</summary>
    readonly Dictionary<string, Attempt> _pending = [];
    string? _context;

    /// <param name="accountContext">Names the account that plays. Claims of another one are forgotten.</param>
    public Attempt? GetPending(string accountContext, string? eventId)
    {
        if (_context != accountContext)
        {
            _context = accountContext;
            _keys.Clear();
            _pending.Clear();
        }
        return eventId is null ? null : _pending.GetValueOrDefault(eventId);
    }

    /// <summary>Null when there is nothing to claim, or another claim is under way.</summary>
    /// <param name="dayKey">The day that is shown.</param>
    public Attempt? Begin(string accountContext, GenericEventStatus? status, string kind, string dayKey)
    {
        if (
            GetPending(accountContext, status?.eventId) is not null
            || status is not { eventId.Length: > 0, active: true }
        )
            return null;
        EventGift? gift = EventGift.AllOf(status).FirstOrDefault(one => one.Kind == kind);
        if (gift is not { IsOffered: true, IsClaimable: true, IsClaimed: false, Amount: > 0 })
            return null;
        (string, string, string) reward = (status.eventId, kind, gift.IsOnce ? "once" : dayKey);
        if (!_keys.TryGetValue(reward, out string? key))
        {
            key = Guid.NewGuid().ToString("N");
            _keys.Add(reward, key);
        }
        var attempt = new Attempt(status.eventId, kind, key, gift.Amount) { Day = dayKey };
        _pending[status.eventId] = attempt;
        return attempt;
    }

    /// <summary>Never fails. <see cref="Attempt.Completion"/> tells how the claim went.</summary>
    public async Task SendAsync(Attempt attempt, Func<GenericEventRequest, Task<GenericEventResponse>> send)
    {
        if (attempt.IsSent)
            return;
        attempt.IsSent = true;
        ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(
            send(
                new()
                {
                    eventId = attempt.EventId,
                    rewardKind = attempt.RewardKind,
                    takenOn = attempt.Day,
                    idempotencyKey = attempt.RequestId,
                }
            )
        );
        Forget(attempt);
        if (answer.Granted is { status: { } status } granted && status.eventId == attempt.EventId)
            attempt.Complete(granted);
        else
            attempt.Fail(
                answer.Problem
                    ?? new BackendCallException(
                        "gameGenericEventClaimReward",
                        200,
                        "The answer to the claim can't be used."
                    )
            );
    }

    void Forget(Attempt attempt)
    {
        if (_pending.GetValueOrDefault(attempt.EventId) == attempt)
            _pending.Remove(attempt.EventId);
    }

    /// <param name="PreviewAmount">Shown until the server has answered.</param>
    public sealed record Attempt(string EventId, string RewardKind, string RequestId, int PreviewAmount)
    {
        readonly TaskCompletionSource<GenericEventResponse> _completion = new(
            TaskCreationOptions.RunContinuationsAsynchronously
        );

        internal string Day { get; init; } = "";
        internal bool IsSent { get; set; }

        public Task<GenericEventResponse> Completion => _completion.Task;

        internal void Complete(GenericEventResponse answer) => _completion.TrySetResult(answer);

        internal void Fail(Exception problem) => _completion.TrySetException(problem);
    }
}
