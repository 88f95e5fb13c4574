/// <summary>The passes that run now.</summary>
public sealed class PassListRequest
{
    public string appVersion = "";
}
