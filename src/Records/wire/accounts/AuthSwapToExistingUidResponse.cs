/// <summary>Which account counts now.</summary>
public sealed class AuthSwapToExistingUidResponse
{
    public bool ok;
    public string uid = "";
}
