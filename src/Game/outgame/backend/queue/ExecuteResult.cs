namespace OutGame.Backend;

/// <summary>How sending an item of the queue ended.</summary>
public enum ExecuteResult
{
    /// <summary>The server has it, perhaps since an earlier try.</summary>
    Success = 0,

    /// <summary>It didn't succeed, and may do so later. Most kinds of items are given up after some tries.</summary>
    Retry = 1,

    /// <summary>This isn't the moment: another account plays, for instance.</summary>
    Deferred = 2,

    /// <summary>The server doubts that this is the real game.</summary>
    AppCheckDeferred = 3,

    /// <summary>The server refuses for good, and what was spent has to be given back.</summary>
    Rejected = 4,

    /// <summary>The change can never succeed.</summary>
    DeadLetter = 5,

    /// <summary>The server refuses, and the item is kept so that somebody can look into it.</summary>
    RetainedRejection = 6,

    /// <summary>Nothing came back, so this says nothing about the item.</summary>
    NoReply = 7,

    /// <summary>Something is still missing that the item needs to be sent.</summary>
    NotSent = 8,

    /// <summary>
    /// The server has made a mistake, or doubts who asks. The same item may well succeed once that is mended.
    /// </summary>
    Failed = 9,
}
