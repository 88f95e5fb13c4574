namespace OutGame.Auth;

/// <summary>
/// The page on which the player signs in, in a browser that he trusts. His password never comes near the game.
/// </summary>
public interface ILoginPage
{
    /// <param name="language">The language of the page.</param>
    /// <param name="goodbye">What the player reads there when all is done, in two lines.</param>
    /// <param name="ct">Cancelled when the game no longer waits for the player.</param>
    Task<LoginOutcome> Prove(IdentityBeginLoginResponse where, string language, string goodbye, CancellationToken ct);
}

public enum LoginEnd
{
    Proved,
    Cancelled,
    TookTooLong,
    Failed,
}

/// <summary>How it ended, with the proof for the server or a line for the log.</summary>
public readonly record struct LoginOutcome(LoginEnd End, string Text);
