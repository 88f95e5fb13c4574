using OutGame.Backend;

/// <summary>Tells the server what was done in the hidden mine.</summary>
abstract class MineMessage<T> : MessageWith<T>
    where T : class
{
    public override Task Undo(QueueItem item) => HiddenMineLocalState.SyncFromServerAsync();

    /// <summary>Only an answer with the state of the mine refuses for good.</summary>
    protected override bool IsForGood(BackendApiException refusal) => false;
}
