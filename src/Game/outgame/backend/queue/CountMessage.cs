namespace OutGame.Backend;

/// <summary>
/// Tells the server of a count that the game has changed by itself. Its answer brings the true count, which replaces
/// the known one.
/// </summary>
/// <typeparam name="T">What the message carries.</typeparam>
public abstract class CountMessage<T, TAnswer> : MessageWith<T>
    where T : class
    where TAnswer : class
{
    public sealed override (string What, int Amount)? ChangeOf(QueueItem item) =>
        item.Payload<T>() is { } said ? ChangeOf(item, said) : null;

    /// <inheritdoc cref="Message.ChangeOf"/>
    protected abstract (string What, int Amount) ChangeOf(QueueItem item, T said);

    protected override async Task<ExecuteResult> Send(QueueItem item, T said, CancellationToken ct)
    {
        (TAnswer answer, ReadTicket asked) = await Hear(Ask(item, said, ct));
        if (!TellsCount(answer))
            return ExecuteResult.Retry;
        // Otherwise the change would be added to a count that includes it already.
        UntoldChanges.MarkTold(item);
        return Take(item, answer, asked);
    }

    /// <summary>Calls the server.</summary>
    protected abstract Task<TAnswer> Ask(QueueItem item, T said, CancellationToken ct);

    /// <summary>False for a refusal that says nothing, which counts as no answer.</summary>
    protected abstract bool TellsCount(TAnswer answer);

    /// <summary>Writes the count into the save.</summary>
    /// <param name="asked">When the server was asked, so that the answer replaces nothing newer.</param>
    protected abstract ExecuteResult Take(QueueItem item, TAnswer answer, ReadTicket asked);
}
