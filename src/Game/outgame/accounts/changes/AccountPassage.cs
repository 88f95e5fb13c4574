namespace OutGame.Auth;

/// <summary>
/// What a game hands on to the next one. Each change of the account ends with a game that begins anew and gets this
/// object, so it lives as long as the program. The proofs in it are never written to the disk.
/// </summary>
public sealed class AccountPassage
{
    internal ChangesSoFar Changes { get; } = new();
    internal RestoredAccount? Restored { get; set; }

    /// <summary>
    /// The challenge that waited for the player in his camp when another save came there. The file holds only the camp.
    /// </summary>
    internal GameSaveData? Challenge { get; set; }

    /// <summary>Says what the last change of the account has done. The player reads it in his camp.</summary>
    internal string? Message { get; set; }

    /// <summary>
    /// Set when the player has just asked for the deletion of his account. It says when that will happen, as the server
    /// has written it. The title shows it before anything else.
    /// </summary>
    internal string? GoesAt { get; set; }

    /// <summary>
    /// The news have opened by themselves, which happens once until the program ends, whichever account plays.
    /// </summary>
    internal bool HasOpenedNews { get; set; }

    /// <summary>
    /// The keys of all accounts, also those that the disk has refused. Null until they are first needed.
    /// </summary>
    internal IdentityKeys? Keys { get; set; }
}
