namespace OutGame.Boot;

/// <summary>What the game says of the gate's answers when the server leaves it to the game.</summary>
static class StartupGateTexts
{
    public static (string Title, string Message) Maintenance => (Get("UI_Boot_Maintenance_Title", "Server Maintenance"), Get("UI_Boot_Maintenance_Description", ""));
    public static (string Title, string Message) ForceUpdate => (Get("UI_RequireUpdate_Title", "Update Required"), Get("UI_RequireUpdate_Description", ""));
    public static (string Title, string Message) Retry => (Get("UI_Boot_Retry_Title", "Server Check Failed"), AuthUiMessages.ServerCheckFailed);
    public static (string Title, string Message) Restart => (Get("gate.restart.title", "New version available"), Get("gate.restart.message", "A new version has been applied. Please restart the game."));
    public static string UpdateButton => Get("UI_Common_Update", "Update");
    public static string RestartButton => Get("gate.restart", "Restart");

    static string Get(string key, string fallback) => UiLocalizationHelper.LocOrFallback(key, fallback);
}
