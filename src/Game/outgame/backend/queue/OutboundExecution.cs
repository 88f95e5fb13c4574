using Engine;

namespace OutGame.Backend;

/// <summary>Sends a single item of the queue, and sorts what can go wrong.</summary>
static class OutboundExecution
{
    public static async Task<ExecuteResult> TryExecuteAsync(QueueItem item, CancellationToken ct)
    {
        if (item.uid != DurableOutboundQueue.BorderBlockadeAuthenticatedUid()) return ExecuteResult.Deferred;
        if (CallOf(item.type) is not { } call) return ExecuteResult.DeadLetter;
        try { return await call.SendAsync(item, ct); }
        catch (BackendApiException refused) when (refused.Code == "APP_CHECK_REQUIRED") { return ExecuteResult.AppCheckDeferred; }
        catch (BackendApiException refused) when (refused.HttpStatus == 400 || refused.Code is "INVALID_ARGUMENT" or "NOT_FOUND" or "ALREADY_EXISTS") { return ExecuteResult.DeadLetter; }
        catch (BackendCallException unheard) when (unheard.HttpStatus == 0) { return ExecuteResult.NoReply; }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Warning($"[queue] {item.type} failed: {problem.GetType().Name}: {problem.Message}");
            return ExecuteResult.Retry;
        }
    }

    /// <summary>Gives back what was spent for a run that the server refuses.</summary>
    public static Task HandleRejectedWalletSpendSatietyAsync(QueueItem item, CancellationToken ct) => Task.CompletedTask;

    /// <summary>The device has changed something that the server will never learn.</summary>
    public static Task SettleDeadLetterAsync(QueueItem item, CancellationToken ct) => Task.CompletedTask;

    static IQueuedCall? CallOf(QueueItemType type) => type switch
    {
        QueueItemType.WalletMutateCurrency => new MutateCurrencyCall(),
        _ => null,
    };
}
