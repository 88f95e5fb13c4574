namespace OutGame.Boot;

/// <summary>
/// What lies between a sign-in and the camp. A button that tries again begins with the step that went wrong.
/// </summary>
enum TitleStep
{
    /// <summary>Whether the account may play.</summary>
    Account,
    Age,

    /// <summary>Whether the server can be reached.</summary>
    Line,
    Terms,

    /// <summary>Starts what needs a signed-in player.</summary>
    Services,

    /// <summary>Starts loading what the camp needs.</summary>
    Preload,
    Game,
}
