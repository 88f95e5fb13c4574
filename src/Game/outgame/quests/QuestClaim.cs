using OutGame.Backend;

/// <summary>
/// A claim for rewards of one day's quests. As long as it waits in the queue, what it covers counts as claimed,
/// whatever the server says meanwhile.
/// </summary>
abstract class QuestClaim<T> : ClaimMessage<T>, IQuestClaim
    where T : class
{
    public void PutOn(QuestDay day, QueueItem item)
    {
        if (item.Payload<T>() is { } said)
            PutOn(day, said);
    }

    /// <summary>Promises what this claim covers, or it would be offered again after the next answer.</summary>
    protected abstract void PutOn(QuestDay day, T said);

    protected sealed override void Reread(QueueItem item) => QuestAnswers.Reread();
}

/// <inheritdoc cref="QuestClaim{T}"/>
interface IQuestClaim
{
    void PutOn(QuestDay day, QueueItem item);
}
