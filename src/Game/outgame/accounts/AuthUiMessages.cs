using Engine;
using OutGame.Backend;

/// <summary>What sign-in, account and title say to the player. Looked up at each reading, so another language counts at once.</summary>
public static class AuthUiMessages
{
    public static string RequestInProgress => Resolve("UI_Auth_RequestInProgress_Info", "요청을 처리 중입니다...");
    public static string RequestAlreadyInFlight => Resolve("UI_Auth_RequestAlreadyInFlight_Info", "이미 요청을 처리 중입니다. 잠시 후 다시 시도해 주세요.");
    public static string RequestDelayed => Resolve("UI_Auth_RequestDelayed_Info", "요청이 지연되고 있습니다. 현재 계정은 유지됩니다. 잠시 후 다시 시도해 주세요.");
    public static string RequestFailed => Resolve("UI_Auth_RequestFailed_Info", "요청을 처리하지 못했습니다. 잠시 후 다시 시도해 주세요.");
    public static string LoginAlreadyInUse => Resolve("UI_Auth_LoginAlreadyInUse_Info", "이미 다른 계정에서 사용 중인 로그인입니다. 다른 계정으로 시도해 주세요.");
    public static string RestoreNoData => Resolve("UI_Auth_RestoreNoData_Info", "이 로그인에는 복구 가능한 게임 데이터가 없습니다.");
    public static string AccountUnavailable => Resolve("UI_Auth_AccountUnavailable_Info", "이 계정은 현재 이용할 수 없습니다.");
    public static string AlreadyCurrentAccount => Resolve("UI_Auth_AlreadyCurrentAccount_Info", "이미 현재 로그인된 계정입니다.");
    public static string TermsSubmitFailed => Resolve("UI_Terms_SubmitFailed_Info", "이용약관 동의 처리에 실패했습니다. 다시 시도해주세요.");
    public static string TermsAgreementRequired => Resolve("UI_Terms_AgreementRequired_Info", "이용약관 동의가 필요합니다.");
    public static string TermsHandlerUnavailable => Resolve("UI_Terms_HandlerUnavailable_Info", "이용약관 설정이 준비되지 않았습니다. 관리자에게 문의해주세요.");
    public static string InitializationBlocked => Resolve("UI_Auth_InitializationBlocked_Info", "앱 초기화가 완료되지 않았습니다.");
    public static string ManualReauthRequired => Resolve("UI_Auth_ManualReauthRequired_Info", "로그인 상태를 다시 확인해야 합니다. 다시 로그인해 주세요.");
    public static string CheckConnection => Resolve("UI_Auth_CheckConnection_Info", "인터넷 연결을 확인해주세요.");
    public static string InternetConnectionRequired => UnopenedFile ?? Resolve("UI_InternetConnectionRequired", "게임 플레이를 위해 인터넷 연결이 필요합니다.");

    /// <summary>No connection helps there. Null while the server on this device has its file.</summary>
    public static string? UnopenedFile => Game.Find<ServerConnection>()?.UnopenedFile is { } file ? Game.Of<Texts>().Format("program.unreadable", file) : null;

    public static string RetryName => Resolve("UI_Retry_Name", "재시도");
    public static string ReconnectName => Resolve("UI_Reconnect_Name", "재접속");
    public static string SignInFailedRetry => Resolve("UI_Auth_SignInFailedRetry_Info", "로그인에 실패했습니다. 다시 시도해주세요.");
    public static string SignInFailedShort => Resolve("UI_Auth_SignInFailedShort_Info", "로그인 실패");
    public static string AutoSignInFailedShort => Resolve("UI_Auth_AutoSignInFailedShort_Info", "자동 로그인 실패");
    public static string ServerTimeout => Resolve("UI_Auth_ServerTimeout_Info", "서버 응답 시간이 초과되었습니다.");
    public static string ServerConnectionFailed => Resolve("UI_Auth_ServerConnectionFailed_Info", "서버 연결에 실패했습니다.");
    public static string DataLoadingFailedShort => Resolve("UI_Auth_DataLoadingFailedShort_Info", "데이터 로딩 실패");
    public static string ServerCheckFailed => Resolve("UI_Auth_ServerCheckFailed_Info", "서버 확인에 실패했습니다. 잠시 후 다시 시도해 주세요.");
    public static string SelectSignInMethod => Resolve("UI_Auth_SelectSignInMethod_Info", "로그인 방법을 선택해 주세요.");

    /// <summary>Also for keys that have no name here.</summary>
    public static string Get(string key) => Resolve(key, key);

    static string Resolve(string key, string koFallback) => UiLocalizationHelper.LocOrFallback(key, koFallback);
}
