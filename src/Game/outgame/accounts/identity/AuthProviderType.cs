namespace OutGame.Auth;

/// <summary>How a player proves who he is.</summary>
public enum AuthProviderType
{
    Guest,
    Google,
    Apple,
    Debug,
}
