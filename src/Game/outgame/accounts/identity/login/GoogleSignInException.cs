namespace OutGame.Auth;

/// <summary>The page on which the player was to sign in has failed.</summary>
public sealed class GoogleSignInException(string code, string message) : Exception($"GoogleSignIn[{code}]: {message}")
{
    public string Code => code;
}
