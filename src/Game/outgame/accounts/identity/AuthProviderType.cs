namespace OutGame.Auth;

/// <summary>How somebody proves who he is.</summary>
public enum AuthProviderType
{
    Guest,
    Google,
    Apple,
    Debug,
}
