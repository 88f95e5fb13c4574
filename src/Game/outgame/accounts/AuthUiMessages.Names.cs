/// <summary>Texts that nothing in this game asks for here. They are there for others who build on it.</summary>
public static partial class AuthUiMessages
{
    /// <summary>
    /// RequestAlreadyInFlight in the other part of the class has its own key, so a new wording here
    /// leaves that text as it was.
    /// </summary>
    public static string RequestInProgress => Get("UI_Auth_RequestInProgress_Info");
    public static string RequestDelayed => Get("UI_Auth_RequestDelayed_Info");
    public static string RequestFailed => Get("UI_Auth_RequestFailed_Info");
    public static string LoginAlreadyInUse => Get("UI_Auth_LoginAlreadyInUse_Info");
    public static string RestoreNoData => Get("UI_Auth_RestoreNoData_Info");
    public static string AccountUnavailable => Get("UI_Auth_AccountUnavailable_Info");
    public static string AlreadyCurrentAccount => Get("UI_Auth_AlreadyCurrentAccount_Info");
    public static string InitializationBlocked => Get("UI_Auth_InitializationBlocked_Info");
    public static string ManualReauthRequired => Get("UI_Auth_ManualReauthRequired_Info");
    /// <summary>
    /// SignInFailedRetry and AutoSignInFailedShort have separate keys, so the three texts are
    /// translated one by one.
    /// </summary>
    public static string SignInFailedShort => Get("UI_Auth_SignInFailedShort_Info");
    public static string ServerTimeout => Get("UI_Auth_ServerTimeout_Info");
    /// <summary>
    /// Comes straight from its key, while CheckConnection and InternetConnectionRequired let
    /// UnopenedFile go first when the server inside the game can't open its file.
    /// </summary>
    public static string ServerConnectionFailed => Get("UI_Auth_ServerConnectionFailed_Info");
    public static string DataLoadingFailedShort => Get("UI_Auth_DataLoadingFailedShort_Info");
    public static string SelectSignInMethod => Get("UI_Auth_SelectSignInMethod_Info");
}
