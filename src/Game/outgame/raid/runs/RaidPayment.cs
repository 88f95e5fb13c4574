using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Pays the server for fights. Each fight is an attempt with a name of its own, which is on the disk before the server
/// is asked, so no key is charged twice. If an attempt was paid but never fought, the next fight uses it.
/// </summary>
static class RaidPayment
{
    const string PaidKey = "border_blockade.paid_attempt.v1.";

    /// <summary>Whether there is an attempt that may have been paid but wasn't fought.</summary>
    public static bool IsAttemptWaiting => Store.GetText(PaidKey + AuthRuntimeContext.Uid).Length > 0;

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    public static string NewAttempt(string eventId) => $"bb:{eventId}:{Guid.NewGuid():N}";

    /// <summary>
    /// Pays for a fight, or takes up an attempt that was already paid. A new attempt is written to the disk first, so
    /// that after a lost answer the same one is tried again.
    /// </summary>
    public static async Task<BorderBlockadeBeginRunResponse> Pay(
        string eventId,
        BorderBlockadeDifficulty difficulty,
        IReadOnlyList<PlayerType> party,
        CancellationToken ct
    )
    {
        string place = PaidKey + AuthRuntimeContext.Uid;
        string waiting = Store.GetText(place);
        if (waiting.Length > 0)
        {
            BorderBlockadeBeginRunResponse again = await Begin(waiting);
            if (again.error != RaidRefusals.AlreadyFought)
                return again;
        }
        string attempt = NewAttempt(eventId);
        Store.SetText(place, attempt);
        if (!Store.Flush())
        {
            Store.Delete(place);
            throw Payments.DiskRefusal;
        }
        return await Begin(attempt);

        async Task<BorderBlockadeBeginRunResponse> Begin(string attemptId)
        {
            BorderBlockadeBeginRunResponse answer = await BackendClients.BorderBlockade.BeginRunAsync(
                new()
                {
                    eventId = eventId,
                    difficulty = $"{difficulty}",
                    attemptId = attemptId,
                    idempotencyKey = "bb:begin:" + attemptId,
                    appVersion = Application.Version,
                    partyCount = party.Count,
                    party = [.. party.Select(static hero => (int)hero)],
                },
                ct
            );
            answer.ok = answer.error.Length == 0;
            // This attempt was never paid, or has been fought already.
            if (answer.error is RaidRefusals.NoKey or RaidRefusals.AlreadyFought)
                Store.Delete(place);
            return answer;
        }
    }

    /// <summary>
    /// Marks the attempt of this fight as used, since the fight has begun or has its result. Practice has none.
    /// </summary>
    public static void UseUp(BorderBlockadeService.PendingRunContext run)
    {
        if (Store.GetText(PaidKey + run.ownerUid) != run.attemptId)
            return;
        Store.Delete(PaidKey + run.ownerUid);
        Store.Flush();
    }
}
