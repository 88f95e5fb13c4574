namespace OutGame.Auth;

/// <summary>How a sign-in or a change of the account has ended.</summary>
/// <param name="Told">What the player has read of it, in his language.</param>
/// <param name="GivenUp">
/// For the log, why the player keeps the account that he had. Null after a success, and when the next try or the next
/// game goes on from here.
/// </param>
public sealed record AccountEnd<T>(T Outcome, string Told, string? GivenUp = null)
{
    /// <summary>
    /// Begins the game anew, which <see cref="AccountChange{T}.Run"/> does after most changes. Null when this one goes
    /// on.
    /// </summary>
    internal Action? Restart { get; init; }
}
