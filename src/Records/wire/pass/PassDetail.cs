/// <summary>The levels of one pass, and what was taken.</summary>
public sealed class PassDetailRequest
{
    public string passId = "";
    public string appVersion = "";
}

public sealed class PassDetailResponse
{
    public bool ok;
    public PassItemFb season = new();
}
