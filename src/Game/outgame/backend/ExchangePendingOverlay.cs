namespace OutGame.Backend;

/// <summary>Shows an exchange as done before the server has answered. So far nobody exchanges that way, and an answer only ends its item.</summary>
public static class ExchangePendingOverlay
{
    public enum ReconcileOutcome
    {
        Committed = 0,
        AlreadyDone = 1,
        Rejected = 2,
        Retry = 3,
    }

    public static ReconcileOutcome ResolveFromServer(QueueItem item, ShopExecuteExchangeResponseFb resp) => resp.ok ? ReconcileOutcome.Committed : ReconcileOutcome.Rejected;
}
