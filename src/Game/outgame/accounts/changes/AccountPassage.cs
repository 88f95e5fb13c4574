namespace OutGame.Auth;

/// <summary>
/// What is known of accounts as long as the program runs. Each change of the account ends with a game that begins anew,
/// and this goes along. The proof in it never comes near the disk.
/// </summary>
public sealed class AccountPassage
{
    internal AccountTransition Transition { get; } = new();
    internal RestoredAccount? Restored { get; set; }

    /// <summary>Why the game has begun anew. The player reads it in his camp, where it has come true.</summary>
    internal string? Message { get; set; }

    /// <summary>
    /// When the account goes whose player has just asked for its end, as the server tells it. He reads it before
    /// anything else.
    /// </summary>
    internal string? GoesAt { get; set; }

    /// <summary>By itself, whoever played then.</summary>
    internal bool HasOpenedNews { get; set; }

    /// <summary>Also what the disk refused; null until somebody asks who plays.</summary>
    internal IdentityKeys? Keys { get; set; }
}
