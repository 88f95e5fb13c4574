/// <summary>Changes from one account to another that exists already.</summary>
public sealed class AuthSwapToExistingUidRequest
{
    public string fromUid = "";
    public string toUid = "";
}

/// <summary>Which account counts now.</summary>
public sealed class AuthSwapToExistingUidResponse
{
    public bool ok;
    public string uid = "";
}
