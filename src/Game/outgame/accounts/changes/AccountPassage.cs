namespace OutGame.Auth;

/// <summary>
/// Remembers accounts as long as the program runs. Each change of the account ends with a game that begins anew, and
/// that game gets this object. The proofs in it never come near the disk.
/// </summary>
public sealed class AccountPassage
{
    internal AccountTransition Transition { get; } = new();
    internal RestoredAccount? Restored { get; set; }

    /// <summary>Says what the last change of the account has done. The player reads it in his camp.</summary>
    internal string? Message { get; set; }

    /// <summary>
    /// When the account will be deleted whose player has just asked for it, as the server tells the time. The title
    /// shows it before anything else.
    /// </summary>
    internal string? GoesAt { get; set; }

    /// <summary>The news have opened by themselves, whichever account played then.</summary>
    internal bool HasOpenedNews { get; set; }

    /// <summary>
    /// The keys of all accounts, also those that the disk has refused. Null until they are first needed.
    /// </summary>
    internal IdentityKeys? Keys { get; set; }
}
