/*
 * Looks each text up by its fixed key whenever a property is read, so nothing is kept here, and
 * Game has to provide Texts before the first read.
 */
using Engine;

namespace OutGame.Boot;

/// <summary>The game's own words for the gate's answers, where the server sends none.</summary>
static class StartupGateTexts
{
    public static (string Title, string Message) Maintenance =>
        (Get("UI_Boot_Maintenance_Title"), Get("UI_Boot_Maintenance_Description"));
    public static (string Title, string Message) ForceUpdate =>
        (Get("UI_RequireUpdate_Title"), Get("UI_RequireUpdate_Description"));
    /// <summary>
    /// ResolveBlockingMessage falls back to this pair for decisions other than maintenance and
    /// forced update, title and message separately.
    /// </summary>
    public static (string Title, string Message) Restart => (Get("gate.restart.title"), Get("gate.restart.message"));
    public static string RetryTitle => Get("UI_Boot_Retry_Title");
    public static string UpdateButton => Get("UI_Common_Update");
    public static string RestartButton => Get("gate.restart");

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
