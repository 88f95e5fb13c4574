/// <summary>From one account to another that exists.</summary>
public sealed class AuthSwapToExistingUidRequest
{
    public string fromUid = "";
    public string toUid = "";
}
