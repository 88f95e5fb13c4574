using Engine;
using OutGame.Backend;

/// <summary>
/// The texts of sign-in, account and title. They are looked up at each call, so a new language shows at once.
/// </summary>
public static partial class AuthUiMessages
{
    public static string RequestAlreadyInFlight => Get("UI_Auth_RequestAlreadyInFlight_Info");
    public static string TermsSubmitFailed => Get("UI_Terms_SubmitFailed_Info");
    public static string TermsAgreementRequired => Get("UI_Terms_AgreementRequired_Info");
    public static string TermsHandlerUnavailable => Get("UI_Terms_HandlerUnavailable_Info");
    public static string CheckConnection => UnopenedFile ?? Get("UI_Auth_CheckConnection_Info");
    public static string InternetConnectionRequired => UnopenedFile ?? Get("UI_InternetConnectionRequired");

    /// <summary>
    /// Set when the server inside the game can't open its file, since a better connection wouldn't help. Otherwise
    /// null.
    /// </summary>
    public static string? UnopenedFile =>
        Game.Of<ServerConnection>().UnopenedFile is { } file
            ? Game.Of<Texts>().Format("program.unreadable", file)
            : null;

    public static string RetryName => Get("UI_Retry_Name");
    public static string ReconnectName => Get("UI_Reconnect_Name");
    public static string SignInFailedRetry => Get("UI_Auth_SignInFailedRetry_Info");
    public static string AutoSignInFailedShort => Get("UI_Auth_AutoSignInFailedShort_Info");
    public static string ServerCheckFailed => Get("UI_Auth_ServerCheckFailed_Info");

    /// <summary>For texts that have no property here.</summary>
    public static string Get(string key) => Game.Of<Texts>().Get(key);
}
