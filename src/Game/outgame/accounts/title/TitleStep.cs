namespace OutGame.Boot;

/// <summary>
/// What lies between a sign-in and the camp, in this order. A button that tries again begins with the step that went
/// wrong. Whoever begins as a guest has no account yet, and takes none of these steps: <see cref="GuestWelcome"/> only
/// asks him to agree to the terms. Nor does a player who starts in his camp, until <see cref="TitleEntry.LookAhead"/>
/// finds one that he has to take.
/// </summary>
enum TitleStep
{
    /// <summary>Whether the account may play.</summary>
    Account,
    Age,

    /// <summary>Whether his save is here. For that the server must be reached.</summary>
    Save,
    Terms,

    /// <summary>Starts what needs a signed-in player.</summary>
    Services,

    /// <summary>Starts loading what the camp needs.</summary>
    Preload,
    Game,
}
