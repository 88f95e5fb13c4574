namespace Server;

/// <summary>A request that is not granted. Nothing changes by it, and it may be asked again.</summary>
/// <param name="code">By it the game knows the reason. One that isn't named below is sent as a bad request.</param>
public sealed class RefusedException(string code, string message) : Exception(message)
{
    public string Code => code;

    public int Status =>
        code switch
        {
            "UNAUTHENTICATED" => 401,
            "PERMISSION_DENIED" or "ACCOUNT_BLOCKED" or "SELF_CHANNEL_TOGGLE_DISABLED" => 403,
            "NOT_FOUND" => 404,
            "METHOD_NOT_ALLOWED" => 405,
            "PAYLOAD_TOO_LARGE" => 413,
            _ => 400,
        };
}
