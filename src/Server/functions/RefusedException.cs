namespace Server;

/// <summary>The request is refused and changes nothing. The game may send it again.</summary>
/// <param name="code">
/// The reason, as the game understands it. Codes that aren't listed below are sent with status 400.
/// </param>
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
            "TOO_EARLY" => 425,
            _ => 400,
        };
}
