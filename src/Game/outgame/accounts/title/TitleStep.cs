namespace OutGame.Boot;

/// <summary>
/// What lies between a sign-in and the camp. A button that tries again begins with the step that went wrong.
/// </summary>
enum TitleStep
{
    Account,
    Age,
    Line,
    Terms,
    Services,
    Preload,
    Game,
}
