namespace OutGame.Auth;

/// <summary>
/// What the program remembers of its changes of the account. The game that begins anew still needs it, and the next
/// start of the program doesn't. Only <see cref="OpenChange"/> asks for it.
/// </summary>
sealed class ChangesSoFar
{
    /// <summary>Counts the changes. At 0, an open one was begun before the program was stopped.</summary>
    public int Attempt { get; set; }

    /// <summary>
    /// The save on this device belongs to another account than the target, whose own has to be fetched.
    /// </summary>
    public bool NeedsSaveOfTarget { get; set; }

    // For the log.

    public AccountRestartStage Stage { get; set; }

    /// <summary>The account that is left; null when it isn't known.</summary>
    public string? From { get; set; }

    // For others who build on the game.

    /// <summary>Counts the sign-ins, so that one that ends late is told from the newest.</summary>
    public int Commit { get; set; }

    /// <summary>Why nobody may be let into the game; null when all is well.</summary>
    public string? Broken { get; set; }

    public void End()
    {
        NeedsSaveOfTarget = false;
        Broken = null;
        Stage = AccountRestartStage.Idle;
    }
}
