/*
 * Names the screens and places that a player can have before him as fixed texts. All repeats them
 * in the order of their declaration, and a new one must be entered in both.
 */
namespace OutGame.Analytics;

/// <summary>What the player has before him.</summary>
public static class RtSurface
{
    public const string Title = "title";
    public const string Login = "login";
    public const string Camp = "camp";
    public const string Run = "run";
    public const string Result = "result";
    public const string Summon = "summon";
    public const string Ad = "ad";
    public const string Popup = "popup";
    public const string Other = "other";

    public static IReadOnlyList<string> All { get; } = [Title, Login, Camp, Run, Result, Summon, Ad, Popup, Other];
}
