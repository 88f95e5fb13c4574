namespace OutGame.Auth;

/// <summary>How a sign-in or a change of the account has ended.</summary>
/// <param name="Told">What the player has read of it, in his language.</param>
public sealed record AccountEnd<T>(T Outcome, string Told)
{
    /// <summary>
    /// For the log, why the player keeps the account that he had. Null after a success, and when the next try or the
    /// next game goes on from here.
    /// </summary>
    public string? GivenUp { get; private init; }

    /// <summary>
    /// Begins the game anew, which <see cref="AccountChange{T}.Run"/> does after most changes. Null when this one goes
    /// on.
    /// </summary>
    internal Action? Restart { get; init; }

    /// <summary>Makes it an end after which the player keeps the account that he had.</summary>
    /// <param name="reason">For the log.</param>
    internal AccountEnd<T> GiveUp(string reason)
    {
        // Otherwise it would still lead the next sign-in into the other account.
        OpenChange.GiveUp(reason);
        return this with { GivenUp = reason };
    }
}
