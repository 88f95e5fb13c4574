namespace OutGame.Backend;

/// <summary>What came of sending an item of the queue. <see cref="OutboundFlush"/> acts on it.</summary>
public enum ExecuteResult
{
    /// <summary>The item is done and leaves the queue.</summary>
    Success = 0,

    /// <summary>It may succeed later. Most kinds of items are given up after some tries.</summary>
    Retry = 1,

    /// <summary>The item can't be sent at the moment, because another account is playing.</summary>
    Deferred = 2,

    /// <summary>The server doubts that this is the real game, so all items wait for a while.</summary>
    AppCheckDeferred = 3,

    /// <summary>The server refuses for good, so the game has to undo what it has already done.</summary>
    Rejected = 4,

    /// <summary>The item can never succeed, however often it is sent.</summary>
    DeadLetter = 5,

    /// <summary>The server refuses, but the item is kept so that somebody can look into it.</summary>
    RetainedRejection = 6,

    /// <summary>No reply came. That may have nothing to do with the item, so it doesn't count as its failure.</summary>
    NoReply = 7,

    /// <summary>The item wasn't sent yet, because something must happen first.</summary>
    NotSent = 8,

    /// <summary>
    /// The server has made a mistake, or doesn't accept the account's token. That isn't the item's fault, so it is
    /// never given up for it.
    /// </summary>
    Failed = 9,
}
